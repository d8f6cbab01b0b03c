#include "VariantTemplates.h"

#include "Names.h"
#include "RowTable.h"
#include "SeedTables.h"

#include "model/statements/FinLocalBaseFamily.h"
#include "model/statements/FormulaOperands.h"
#include "model/variant/FamilyLists.h"
#include "model/variant/PlainHost.h"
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

// The rows of other families that the formulas of statements read. A formula for entered periods needs them in every
// variant that has their family. One set of postings serves all plans, so there it is enough that some plan has them.
class OperandCheck {
public:
    void look(const TProject &variant)
    {
        for (const TFamily *family : variant.families()) {
            if (!dynamic_cast<const TFinLocalBaseFamily *>(family))
                continue;
            for (const TVyrItem *row : family->rows())
                look(variant, static_cast<const TFinLocalBaseItem &>(*row));
        }
    }
    void finish() const
    {
        for (const auto &[name, found] : m_planned) {
            if (!found)
                throw Error(u"a plan formula reads %1, which no plan has"_s.arg(name));
        }
    }

private:
    static QString nameOf(const Formula::Operand &operand)
    {
        return u"%1/%2/%3"_s.arg(operand.family).arg(operand.group).arg(operand.ident);
    }

    void look(const TProject &variant, const TFinLocalBaseItem &row)
    {
        const auto hasFamily = [&](const Formula::Operand &operand) {
            return operand.family >= 0 && variant.family(operand.family);
        };
        for (int edition = 0; edition < FormEdition::Count; ++edition) {
            for (const Formula::Operand &operand : row.master().GetFormula(edition).operands()) {
                if (hasFamily(operand) && !FormulaOperands::find(row, operand))
                    throw Error(u"%1/%2 reads %3, which does not exist"_s.arg(row.GetFamily()->GetFamilyNo())
                            .arg(row.GetIdentNo())
                            .arg(nameOf(operand)));
            }
        }
        for (const Formula::Operand &operand : row.master().GetPlanFormula().operands()) {
            if (!variant.isFact && hasFamily(operand))
                m_planned[nameOf(operand)] |= FormulaOperands::find(row, operand) != nullptr;
        }
    }

    std::map<QString, bool> m_planned;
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
    OperandCheck operands;
    for (const ProjectCreateStruct &kind : kinds()) {
        const QString name = templateFor(kind);
        try {
            write(target.filePath(name), kind, host, tables);
            const auto variant = createVariant({target.filePath(name)}, kind, &host);
            operands.look(*variant);
            checkRequired(*variant, shortName(name), required);
        } catch (const Error &error) {
            throw Error(u"%1: %2"_s.arg(name, error.text()));
        }
    }
    operands.finish();
}
