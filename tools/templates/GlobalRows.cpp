#include "GlobalRows.h"

#include "Names.h"
#include "Postings.h"
#include "RowTable.h"
#include "SeedTables.h"

#include "model/cashflow/GlbFactInpFlowFamily.h"
#include "model/names/Groups.h"
#include "model/plan/taxes/Taxes.h"
#include "model/rows/EcoLetters.h"
#include "model/statements/FinFlag.h"
#include "model/statements/FinGlobalFamilies.h"
#include "model/statements/FormChanges.h"
#include "model/statements/GlobalFamilies.h"

#include <set>

using namespace Qt::StringLiterals;

namespace {

const QString PatternClass = u"TGlobalItem"_s;

constexpr Statement all[] = {
    {Family::Balance, TFinGlobalInpFamily::Number, StatementGroup::Balance, "TFinGlobalInpItem"},
    {Family::Report, TFinGlobalInpFamily::Number, StatementGroup::Report, "TFinGlobalInpItem"},
    {Family::ReportAddition, TFinGlobalInpFamily::Number, StatementGroup::ReportAddition, "TFinGlobalInpItem"},
    {Family::Shares, TFinGlobalInpFamily::Number, StatementGroup::Shares, "TFinGlobalInpItem"},
    {Family::AdditionalData, TFinGlobalInpFamily::Number, StatementGroup::AdditionalData, "TFinGlobalInpItem"},
    {Family::IncomeAndExpenses, TFinGlobalInpFamily::Number, StatementGroup::IncomeAndExpenses, "TFinGlobalInpItem"},
    {Family::Property, TFinGlobalInpFamily::Number, StatementGroup::Property, "TFinGlobalInpItem"},
    {Family::BalanceOutput, TFinGlobalOutFamily::Number, StatementGroup::BalanceOutput, "TFinGlobalOutItem"},
    {Family::ReportOutput, TFinGlobalOutFamily::Number, StatementGroup::ReportOutput, "TFinGlobalOutItem"},
    {Family::PlannedPayments, TFinGlobalOutFamily::Number, StatementGroup::PlannedPayments, "TFinGlobalOutItem"},
};

int editionNamed(const QString &name)
{
    for (int edition = 0; edition < FormEdition::Count; ++edition) {
        if (name == QLatin1StringView(FormEdition::starts()[std::size_t(edition)].name))
            return edition;
    }
    throw Error(u"no form edition is called \"%1\""_s.arg(name));
}

// One table. A row has a line for each edition that changes it: an empty cell keeps what was, a dot clears it.
class StatementTable {
public:
    StatementTable(const SourceTable &table, TFamily &family, const Statement &statement, Postings postings) :
        m_table(table), m_family(family), m_statement(statement), m_postings(std::move(postings))
    {
    }

    void read()
    {
        m_table.forEach([this](const QStringList &line) { readLine(line); });
        m_family.Parse();
        m_table.forEach([this](const QStringList &line) {
            const auto &row = *find(toNumber(cell(line, u"IDENT")));
            if (row.parentId() != ItemId() && !row.parent())
                throw Error(u"there is no row %1"_s.arg(row.parentId().ident));
            requireOperands(row.GetFormula(editionNamed(cell(line, u"FROM"))));
            requireOperands(row.GetPlanFormula());
        });
    }

private:
    // Rows of other families are looked for in the variants that are made from all tables.
    void requireOperands(const Formula &formula) const
    {
        for (const Formula::Operand &operand : formula.operands()) {
            if (operand.family < 0 && !find(operand.ident))
                throw Error(u"there is no row %1"_s.arg(operand.ident));
        }
    }

    QString cell(const QStringList &line, QStringView column) const
    {
        const int place = m_table.column(column);
        if (place < 0)
            throw Error(u"there is no column %1"_s.arg(column));
        return line.value(place);
    }
    TFinGlobalInpItem *find(int ident) const
    {
        return static_cast<TFinGlobalInpItem *>(
            m_family.FindItem({std::int16_t(m_statement.group), std::int16_t(ident)}));
    }

    void readLine(const QStringList &line)
    {
        const int ident = toNumber(cell(line, u"IDENT")), edition = editionNamed(cell(line, u"FROM"));
        TFinGlobalInpItem *row = ident == m_ident ? find(ident) : nullptr;
        if (!row) {
            if (find(ident))
                throw Error(u"the row %1 is there already"_s.arg(ident));
            row = static_cast<TFinGlobalInpItem *>(
                &m_family.CreateObjectByClassName(QString::fromLatin1(m_statement.rowClass)));
            begin(*row, ident, line);
        } else if (edition <= m_edition) {
            throw Error(u"the editions of a row stand in their order"_s);
        }
        m_ident = ident;
        m_edition = edition;
        change(*row, edition, line);
    }

    void begin(TFinGlobalInpItem &row, int ident, const QStringList &line)
    {
        row.setId({std::int16_t(m_statement.group), std::int16_t(ident)});
        row.setOrder(ident);
        row.SetOrderNo(0, ident);
        row.SetPlanFormula(Names::inFormula(cell(line, u"PLAN")) + m_postings.value(ident));
        if (const QString parent = cell(line, u"PARENT"); !parent.isEmpty())
            row.setParentId({std::int16_t(m_statement.group), std::int16_t(toNumber(parent))});
    }

    void change(TFinGlobalInpItem &row, int edition, const QStringList &line)
    {
        const auto text = [&](QStringView column, auto set) {
            const QString value = cell(line, column);
            if (!value.isEmpty())
                set(value == u"." ? QString() : value);
        };
        const auto number = [&](QStringView column, auto set) {
            text(column, [&](const QString &value) { set(value.isEmpty() ? 0 : toNumber(value)); });
        };
        text(u"NAME", [&](const QString &name) { row.SetItemName(edition, name); });
        text(u"FORMULA", [&](const QString &formula) { row.SetFormula(edition, Names::inFormula(formula)); });
        text(u"FLAGS", [&](const QString &letters) {
            const EcoSet flags = FinFlagsFromLetters(letters);
            if (FinFlagsToLetters(flags) != letters)
                throw Error(u"\"%1\" is no set of flags in their order"_s.arg(letters));
            row.SetItemFlags(edition, flags);
        });
        number(u"CODE", [&](int code) { row.SetRowCode(edition, code); });
        number(u"LEVEL", [&](int level) { row.SetItemLevel(edition, level); });
        number(u"REST", [&](int ident) { row.SetRestIdent(edition, ident); });
        number(u"ORDER", [&](int order) { row.SetOrderNo(edition, order), row.setOrder(order); });
    }

    const SourceTable &m_table;
    TFamily &m_family;
    const Statement m_statement;
    const Postings m_postings;
    int m_ident = -1, m_edition = -1;
};

// What the program relies on, for each edition of each row.
class StatementCheck {
public:
    StatementCheck(const GlobalInfo &info) : m_info(info) { }

    void run()
    {
        for (int edition = 0; edition <= FormEdition::Count; ++edition) { // the last time for planned periods
            m_edition = edition;
            m_done.clear();
            for (const Statement &statement : all) {
                for (TVyrItem *row : m_info.families->family(statement.globalFamily)->rows()) {
                    if (row->GetGroupNo() == statement.group)
                        visit(statement, static_cast<const TFinGlobalInpItem &>(*row));
                }
            }
        }
    }

private:
    static QString placeOf(const Statement &statement, const TFinGlobalInpItem &row)
    {
        return u"%1/%2"_s.arg(statement.number).arg(row.GetIdentNo());
    }

    // Rows of the user below it would take the place of its formula.
    bool hidesFormula(const TFinGlobalInpItem &row) const
    {
        bool takesRows = false;
        for (int edition = 0; edition < FormEdition::Count; ++edition)
            takesRows |= row.GetItemFlags(edition).has(FinFlag::UserRows);
        return takesRows && m_edition >= FormEdition::Form2000 && m_edition < FormEdition::Count
            && !row.GetFormula(m_edition).isEmpty();
    }

    // Whether the rows exist that it reads is the business of the variant templates.
    void visit(const Statement &statement, const TFinGlobalInpItem &row)
    {
        if (m_done.contains(&row))
            return;
        if (!m_open.insert(&row).second)
            throw Error(u"%1 is worked out from itself"_s.arg(placeOf(statement, row)));
        if (hidesFormula(row))
            throw Error(u"%1 is worked out and can't have rows of the user"_s.arg(placeOf(statement, row)));
        const Formula &formula = m_edition == FormEdition::Count ? row.GetPlanFormula() : row.GetFormula(m_edition);
        const auto operands = formula.operands();
        const int rest = m_edition == FormEdition::Count ? 0 : row.GetRestIdent(m_edition);
        bool restFound = rest == 0 || formula.isEmpty();
        for (std::size_t i = 0; i < operands.size(); ++i) {
            const Statement *source = statementOf(operands[i], statement);
            if (!source)
                continue;
            const ItemId id = {std::int16_t(source->group), std::int16_t(operands[i].ident)};
            const TVyrItem *operand = m_info.families->family(source->globalFamily)->FindItem(id);
            restFound = restFound || (operands[i].ident == rest && formula.adds(i));
            if (operand && operands[i].when == Formula::When::Now)
                visit(*source, static_cast<const TFinGlobalInpItem &>(*operand));
        }
        if (!restFound)
            throw Error(u"%1 has no part %2 that takes a difference"_s.arg(placeOf(statement, row)).arg(rest));
        m_open.erase(&row);
        m_done.insert(&row);
    }

    static const Statement *statementOf(const Formula::Operand &operand, const Statement &own)
    {
        const int number = operand.family < 0 ? own.number : operand.family;
        const auto found =
            std::find_if(std::begin(all), std::end(all), [&](const Statement &s) { return s.number == number; });
        const bool sameGroup = found != std::end(all) && (operand.group < 0 || operand.group == found->group);
        if (found != std::end(all) && !sameGroup)
            throw Error(u"the rows of %1 stand in the group %2"_s.arg(number).arg(found->group));
        return found == std::end(all) ? nullptr : found;
    }

    const GlobalInfo &m_info;
    int m_edition = 0;
    std::set<const TVyrItem *> m_done, m_open;
};

// No edition may drop a line, or add one, without the table of changes saying what becomes of its figure.
class ChangesCheck {
public:
    ChangesCheck(const TFamily &rows) : m_rows(rows) { }

    void run() const
    {
        for (const FormChange &change : formChanges())
            checkLines(change);
        for (TVyrItem *item : m_rows.rows()) {
            const auto &row = static_cast<const TFinGlobalInpItem &>(*item);
            for (int edition = 1; edition < FormEdition::Count; ++edition) {
                if (isEntered(row, edition - 1) && row.GetItemName(edition).isEmpty())
                    require(row, edition - 1, edition, FormChange::Ends, u"ends"_s);
                if (isEntered(row, edition) && row.GetItemName(edition - 1).isEmpty())
                    require(row, edition, edition - 1, FormChange::Begins, u"begins"_s);
            }
        }
    }

private:
    static bool isEntered(const TFinGlobalInpItem &row, int edition)
    {
        return !row.GetItemName(edition).isEmpty() && row.GetFormula(edition).isEmpty()
            && row.GetItemFlags(edition).has(FinFlag::Entered);
    }

    static void require(
        const TFinGlobalInpItem &row, int edition, int neighbour, FormChange::Kind kind, const QString &what)
    {
        const bool isDeclared = std::ranges::any_of(formChanges(), [&](const FormChange &c) {
            return c.statement == row.GetGroupNo() && c.edition == std::max(edition, neighbour) && c.kind == kind
                && c.line == row.GetIdentNo();
        });
        if (!isDeclared && lineInNeighbour(row, edition, neighbour) == 0)
            throw Error(u"%1 %2 with the form of %3, and form-changes.inc does not say what becomes of its figure"_s
                    .arg(placeOf(row.GetGroupNo(), row.GetIdentNo()), what)
                    .arg(nameOf(std::max(edition, neighbour))));
    }

    void checkLines(const FormChange &change) const
    {
        const bool isOld = change.kind == FormChange::GoesInto || change.kind == FormChange::Ends;
        const int own = isOld ? change.edition - 1 : change.edition,
                  other = isOld ? change.edition : change.edition - 1;
        for (const auto &[line, edition] : {std::pair(change.line, own), std::pair(std::abs(change.other), other)}) {
            const auto *row =
                static_cast<const TFinGlobalInpItem *>(m_rows.FindItem(ItemId::of(change.statement, line)));
            if (line != 0 && (!row || row->GetItemName(edition).isEmpty()))
                throw Error(u"form-changes.inc names %1, which the form of %2 does not have"_s.arg(
                    placeOf(change.statement, line), nameOf(edition)));
        }
    }

    static QString placeOf(int group, int ident)
    {
        const auto statement = std::ranges::find(all, group, &Statement::group);
        return u"%1/%2"_s.arg(statement->number).arg(ident);
    }
    static QString nameOf(int edition) { return QString::fromLatin1(FormEdition::starts()[std::size_t(edition)].name); }

    const TFamily &m_rows;
};

// Its table holds the bases and the parts of the VAT.
void addTaxes(TFamily &patterns)
{
    for (const Tax &tax : allTaxes()) {
        if (tax.isCost() || tax.activities == Activities::None)
            continue;
        ItemParams params{.id = tax.row,
            .parent = tax.parent,
            .order = patterns.Count() + 1,
            .name = QString::fromUtf16(tax.name),
            .flags = tax.allFlags()};
        if (tax.base)
            params.source = tax.base;
        static_cast<TVyrItem &>(patterns.CreateObjectByClassName(PatternClass)).CreateParam(params);
    }
}

} // namespace

std::span<const Statement> statements() { return all; }

void fillGlobalInfo(GlobalInfo &info, const QDir &seed)
{
    for (const FormEdition::Start &start : FormEdition::starts())
        info.editions.Add(start.from);
    info.families->add(makeOwned<TFinGlobalInpFamily>());
    info.families->add(makeOwned<TFinGlobalOutFamily>());
    const SeedTables tables(seed);
    for (const Statement &statement : all) {
        const SourceTable &table = tables.of(statement.number);
        const bool isForecast = statement.number == Family::BalanceOutput;
        StatementTable(table, *info.families->family(statement.globalFamily), statement,
            isForecast ? readPostings(SourceTable(seed.filePath(u"postings.tsv"_s)), table) : Postings())
            .read();
    }
    StatementCheck(info).run();
    ChangesCheck(*info.families->family(TFinGlobalInpFamily::Number)).run();
    RowTable(tables.of(Family::CashFlow)).fill(info.families->add(makeOwned<TGlbFactInpFlowFamily>()));
    for (const TGlbRowsFamily::Kind &kind : TGlbRowsFamily::kinds()) {
        TFamily &family = info.families->add(makeOwned<TGlbRowsFamily>(kind));
        if (kind.number == Family::globalOf(Family::Taxes))
            addTaxes(family);
        RowTable(tables.of(kind.number - Family::FirstGlobal)).fill(family, {}, PatternClass);
    }
}
