#include "Names.h"

#include "base/Error.h"
#include "base/files/SafeFile.h"
#include "model/names/Families.h"
#include "model/statements/Formula.h"
#include "tools/SourceTable.h"

#include <QDirIterator>
#include <QHash>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

const QString ForecastRows = u"ForecastRow"_s; // formulas and postings name these without their space

// Where the value codes of rows are defined: in enums beside the classes of the rows.
constexpr struct {
    const char *rows, *codes;
} valueCodes[] = {
    {"RevenueRow", "ProductCode EcoCode"},
    {"GoodsRow", "PlanGoodsCode GoodsCode EcoCode"},
    {"CostRow", "Material CostCode EcoCode"},
    {"TotalRow", "EcoCode"},
    {"AssetRow", "AssetCode InvestCode"},
    {"InvestmentRow", "InvestCode"},
    {"TaxRow", "TaxCode"},
    {"PaymentRow", "Payment"},
    {"PartnerRow", "CashLine TermsCode"},
    {"DebtRow", "DebtCode"},
    {"LoanRow", "LoanTotalValue"},
    {"LeasingRow", "LeasingRootValue"},
};

// What the headers of the model define, one regular line each, under names such as "TaxCode.Paid" and "TaxRow.Vat".
class Headers {
public:
    Headers()
    {
        QDirIterator files(QStringLiteral(MODEL), {u"*.h"_s}, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext())
            read(QString::fromUtf8(SafeFile::read(files.next())));
        for (const auto &[name, definition] : m_rowDefinitions.asKeyValueRange())
            m_rows.insert(name, toRow(definition));
    }

    std::optional<int> number(const QString &space, const QString &name) const
    {
        const auto found = m_numbers.constFind(space + u'.' + name);
        return found == m_numbers.cend() ? std::nullopt : std::optional(*found);
    }
    std::optional<RowKey> row(const QString &name) const
    {
        const auto found = m_rows.constFind(name);
        return found == m_rows.cend() ? std::nullopt : std::optional(*found);
    }
    QString nameOf(const QString &space, int number) const
    {
        const QStringList names = m_numbers.keys(number);
        return names.filter(QRegularExpression(u'^' + space + u"\\."_s)).value(0).section(u'.', 1);
    }

    // "; known are Cash, Stocks": what stands in these spaces, to end the refusal of a name.
    QString knownIn(const QStringList &spaces) const
    {
        QStringList known;
        for (const QString &name : m_numbers.keys() + m_rows.keys()) {
            if (spaces.contains(name.section(u'.', 0, 0)))
                known += name.section(u'.', 1);
        }
        known.sort();
        known.removeDuplicates();
        return known.isEmpty() ? QString() : u"; known are "_s + known.join(u", "_s);
    }

private:
    void read(const QString &text)
    {
        static const QRegularExpression space(u"^namespace (\\w+)"_s),
            row(u"^inline constexpr RowKey (\\w+)(?:\\{(.+)\\}| = line\\((\\d+)\\));"_s),
            number(u"\\b(\\w+) = (\\d+)(?=[,; ]|$)"_s);
        QString current;
        for (const QString &line : text.split(u'\n')) {
            const QString code = line.section(u"//"_s, 0, 0);
            if (code.trimmed() == u"}" && !code.startsWith(u' '))
                current.clear();
            else if (const auto match = space.match(code); match.hasMatch())
                current = match.captured(1) + u'.';
            else if (const auto found = row.match(code); found.hasMatch())
                m_rowDefinitions.insert(current + found.captured(1),
                    found.hasCaptured(3)
                        ? u"Family::BalanceOutput, StatementGroup::BalanceOutput, "_s + found.captured(3)
                        : found.captured(2));
            else
                for (const auto &pair : number.globalMatch(code))
                    m_numbers.insert(current + pair.captured(1), pair.captured(2).toInt());
        }
    }

    RowKey toRow(const QString &definition) const
    {
        const auto part = [&](int index) {
            QString text = definition.section(u", "_s, index, index);
            const auto named = m_numbers.constFind(text.replace(u"::"_s, u"."_s));
            return named == m_numbers.cend() ? text.toInt() : *named;
        };
        return {part(0), part(1), part(2)};
    }

    QHash<QString, int> m_numbers;
    QHash<QString, QString> m_rowDefinitions;
    QHash<QString, RowKey> m_rows;
};

const Headers &headers()
{
    static const Headers known;
    return known;
}

// Of a row that has no name.
RowKey numbered(const QString &place, int ident)
{
    if (!place.isEmpty() && place.front().isDigit())
        return {0, toNumber(place), ident};
    for (const QString &groups : {u"RowGroup"_s, u"FlowEdition"_s}) {
        if (const auto group = headers().number(groups, place))
            return {0, *group, ident};
    }
    return {Names::family(place), headers().number(u"StatementGroup"_s, place).value_or(0), ident};
}

int valueCode(const QString &rows, const QString &name)
{
    const auto known = std::ranges::find(valueCodes, rows, [](const auto &k) { return QString::fromLatin1(k.rows); });
    const QStringList spaces =
        known == std::end(valueCodes) ? QStringList() : QString::fromLatin1(known->codes).split(u' ');
    for (const QString &codes : spaces) {
        if (const auto code = headers().number(codes, name))
            return *code;
    }
    throw Error(u"%1 has no value \"%2\""_s.arg(rows, name) + headers().knownIn(spaces));
}

// In a formula: "Cash", "PartnerRow.Sales:AdvancesReceived", "Balance/1220".
const QRegularExpression operandName(u"(([A-Z]\\w*)(?:\\.\\w+|/\\d+)?)(?::(\\w+))?"_s);

// Of other families it may read only named rows, so that all can be looked for.
bool isFormula(const QString &written, const QString &numbered)
{
    try {
        Formula::parse(numbered);
        return !QString(written).remove(operandName).contains(u'/');
    } catch (const Error &) {
        return false;
    }
}

} // namespace

int Names::family(const QString &name)
{
    if (const auto number = headers().number(u"Family"_s, name))
        return *number;
    if (name.startsWith(u"Global"))
        return globalOf(Family::Number(family(name.mid(6))));
    throw Error(u"no family is called \"%1\""_s.arg(name));
}

QString Names::ofFamily(int number) { return headers().nameOf(u"Family"_s, number); }

RowKey Names::row(const QString &name, const QStringList &own)
{
    if (name.contains(u'/'))
        return numbered(name.section(u'/', 0, 0), toNumber(name.section(u'/', 1)));
    if (const auto row = headers().row(name))
        return *row;
    for (const QString &rows : own) {
        if (const auto row = headers().row(rows + u'.' + name))
            return row->in(0);
    }
    throw Error(u"no row is called \"%1\""_s.arg(name)
        + headers().knownIn(name.contains(u'.') ? QStringList(name.section(u'.', 0, 0)) : own));
}

EcoSet Names::flags(const QString &names, const QString &own)
{
    EcoSet flags;
    for (const QString &name : names.split(u' ', Qt::SkipEmptyParts)) {
        std::optional<int> element = headers().number(own, name);
        if (!element)
            element = headers().number(u"EcoFlag"_s, name);
        if (!element)
            throw Error(u"no flag is called \"%1\""_s.arg(name));
        flags = flags.with(EcoSet{*element});
    }
    return flags;
}

QString Names::inFormula(const QString &formula)
{
    QString text;
    qsizetype end = 0;
    for (const auto &match : operandName.globalMatch(formula)) {
        text += formula.sliced(end, match.capturedStart() - end);
        end = match.capturedEnd();
        const RowKey key = row(match.captured(1), {ForecastRows});
        text +=
            key.family == 0 ? QString::number(key.ident) : u"%1/%2/%3"_s.arg(key.family).arg(key.group).arg(key.ident);
        if (const QString value = match.captured(3); !value.isEmpty())
            text += u':' + QString::number(valueCode(match.captured(2), value));
    }
    text += formula.sliced(end);
    if (!text.isEmpty() && !isFormula(formula, text))
        throw Error(u"\"%1\" is no formula; data/seed/README.md tells how they are written"_s.arg(formula));
    return text;
}

std::vector<std::pair<QString, RowKey>> Names::rowsIn(const QString &formula)
{
    std::vector<std::pair<QString, RowKey>> rows;
    for (const auto &match : operandName.globalMatch(formula)) {
        if (const RowKey key = row(match.captured(1), {ForecastRows}); key.family != 0)
            rows.emplace_back(match.captured(1), key);
    }
    return rows;
}
