#include "VariantTemplates.h"

#include "GlobalRows.h"
#include "Names.h"
#include "RowTable.h"
#include "SeedTables.h"

#include "model/variant/FamilyLists.h"
#include "model/variant/PlainHost.h"
#include "model/variant/Reads.h"
#include "model/variant/VariantLife.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

std::vector<ProjectCreateStruct> kinds()
{
    using Wishes = ProjectCreateStruct;
    std::vector<Wishes> kinds;
    for (bool isFact : {true, false}) {
        for (int activity : {Wishes::Production, Wishes::Trade, Wishes::Services, Wishes::Agriculture,
                 Wishes::OtherActivity, Wishes::SimplifiedTaxation}) {
            if (!isFact && activity == Wishes::SimplifiedTaxation)
                continue;
            kinds.push_back({.EntType = activity,
                .ActivityCode = activity,
                .IsFact = isFact,
                .PlanKind = isFact ? Wishes::FactVariant : Wishes::Plan,
                .TimeType = PeriodKind::Year,
                .FromTime = QDate(2013, 1, 1),
                .ToTime = QDate(2014, 1, 1)});
        }
    }
    return kinds;
}

QString shortName(const QString &fileName) { return QFileInfo(fileName).baseName().remove(u"Input"_s); }

void write(const QString &fileName, const ProjectCreateStruct &kind, VariantHost &host, const SeedTables &tables)
{
    const auto project = makeOwned<TProject>(&host);
    project->SetIsCreateNewProject(true);
    project->SetInUse(true);
    project->CreateParam(kind);
    project->options.reset();
    project->InitPeriods();
    for (const char *className : familiesOf(*project)) {
        auto &family = static_cast<TFamily &>(project->CreateObjectByClassName(QString::fromLatin1(className)));
        if (const SourceTable *rows = tables.find(family.GetFamilyNo(), shortName(fileName)))
            RowTable(*rows).fill(family, shortName(fileName));
        else
            project->Remove(family); // its rows come from the global families or from the program
    }
    project->SaveToFile(fileName);
}

// The rows of other families that the formulas of statements read.
class FormulaCheck {
public:
    explicit FormulaCheck(const std::vector<Owned<TProject>> &variants) : m_variants(variants) { }

    void run(const QDir &folder) const
    {
        const SeedTables tables(folder);
        for (const Statement &statement : statements()) {
            const SourceTable &table = tables.of(statement.number);
            table.forEach([&](const QStringList &line) {
                checkEntered(statement.number, table.cell(line, u"FORMULA"));
                checkPlanned(statement.number, table.cell(line, u"PLAN"));
            });
        }
        const SourceTable postings(folder.filePath(u"postings.tsv"_s));
        postings.forEach([&](const QStringList &posting) {
            checkPlanned(Family::BalanceOutput, postings.cell(posting, u"AMOUNT"));
        });
    }

private:
    // A formula for entered periods needs its rows in every variant that has their family.
    void checkEntered(int statement, const QString &formula) const
    {
        for (const auto &[name, key] : Names::rowsIn(formula)) {
            for (const auto &variant : m_variants) {
                if (variant->family(statement) && variant->family(key.family) && !variant->findRow(key))
                    throw Error(u"some variants have no row \"%1\""_s.arg(name));
            }
        }
    }

    // One set of postings serves all plans, so there it is enough that some plan has them.
    void checkPlanned(int statement, const QString &formula) const
    {
        for (const auto &[name, key] : Names::rowsIn(formula)) {
            bool isFound = false;
            for (const auto &variant : m_variants) {
                const TVyrItem *row = variant->isFact ? nullptr : variant->findRow(key);
                if (row && !follows(statement, *row))
                    throw Error(
                        u"%1 does not follow \"%2\": add %3 to what it reads in src/model/variant/Reads.cpp"_s.arg(
                            Names::ofFamily(statement), name, Names::ofFamily(row->GetFamily()->GetFamilyNo())));
                isFound = isFound || row;
            }
            if (!isFound)
                throw Error(u"no plan has a row \"%1\""_s.arg(name));
        }
    }

    // Whether an edit of the row has the statement worked out anew. The opening balance sheet waits until it is asked.
    static bool follows(int statement, const TVyrItem &row)
    {
        const int source = row.GetFamily()->GetFamilyNo();
        return source == statement || statement == Family::Balance
            || std::ranges::any_of(reads(false), [&](const Read &read) {
                   return read.reader == statement && read.source == source && read.concerns(row.id(), -1, 0);
               });
    }

    const std::vector<Owned<TProject>> &m_variants;
};

// A line holds only for variants that have both of its families.
void checkRequired(const TProject &variant, const QString &templateName, const SourceTable &required)
{
    required.forEach([&](const QStringList &line) {
        const int by = Names::family(required.cell(line, u"BY")),
                  number = Names::family(required.cell(line, u"FAMILY"));
        const QStringList wanted = required.cell(line, u"IN").split(u' ', Qt::SkipEmptyParts);
        if (!variant.family(by) || !variant.family(number) || (!wanted.isEmpty() && !wanted.contains(templateName)))
            return;
        for (const QString &row : required.cell(line, u"ROWS").split(u' ')) {
            if (!variant.findRow(Names::row(row).in(number)))
                throw Error(u"%1 needs the row %2 of %3"_s.arg(
                    required.cell(line, u"BY"), row, required.cell(line, u"FAMILY")));
        }
    });
}

} // namespace

void writeVariantTemplates(const GlobalInfo &info, const QDir &seed, const QDir &target)
{
    PlainHost host(info);
    const SeedTables tables(seed.filePath(u"variant"_s));
    const SourceTable required(seed.filePath(u"required.tsv"_s));
    std::vector<Owned<TProject>> variants;
    for (const ProjectCreateStruct &kind : kinds()) {
        const QString name = templateFor(kind);
        try {
            write(target.filePath(name), kind, host, tables);
            variants.push_back(createVariant({target.filePath(name)}, kind, &host));
            checkRequired(*variants.back(), shortName(name), required);
        } catch (const Error &error) {
            throw Error(u"%1: %2"_s.arg(name, error.text()));
        }
    }
    FormulaCheck(variants).run(seed.filePath(u"global"_s));
}
