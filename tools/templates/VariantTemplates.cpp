#include "VariantTemplates.h"

#include "RowTable.h"

#include "model/statements/FinLocalBaseFamily.h"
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
        for (int activity : {Wishes::Production, Wishes::Trade, Wishes::Services, Wishes::Agriculture, Wishes::OtherActivity, Wishes::SimplifiedTaxation}) {
            if (!isFact && activity == Wishes::SimplifiedTaxation)
                continue;
            kinds.push_back({.EntType = activity, .ActivityCode = activity, .IsFact = isFact, .PlanKind = isFact ? Wishes::FactVariant : Wishes::Plan,
                             .TimeType = PeriodKind::Year, .FromTime = QDate(2013, 1, 1), .ToTime = QDate(2014, 1, 1), .CurrencyID = 810, .CurrencyRateKind = -1});
        }
    }
    return kinds;
}

void write(const QString &fileName, const ProjectCreateStruct &kind, VariantHost &host, const QDir &seed)
{
    const auto project = makeOwned<TProject>(&host);
    project->SetIsCreateNewProject(true);
    project->SetInUse(true);
    project->CreateParam(kind);
    project->options.reset();
    project->InitPeriods();
    const QString name = QFileInfo(fileName).baseName().remove(u"Input"_s);
    for (const char *className : familiesOf(*project)) {
        auto &family = static_cast<TFamily &>(project->CreateObjectByClassName(QString::fromLatin1(className)));
        const QString rows = seed.filePath(u"%1.tsv"_s.arg(family.GetFamilyNo()));
        if (QFileInfo::exists(rows))
            RowTable(rows).fill(family, name);
        else
            project->Remove(family); // its rows come from the global families or from the program
    }
    project->SaveToFile(fileName);
}

// Every operand of a family that the variant has must be there.
void checkOperands(const TProject &variant)
{
    for (const TFamily *family : variant.families()) {
        if (!dynamic_cast<const TFinLocalBaseFamily *>(family))
            continue;
        for (const TVyrItem *item : family->rows()) {
            const TFinGlobalInpItem &row = static_cast<const TFinLocalBaseItem *>(item)->master();
            for (int edition = 0; edition <= FormEdition::Count; ++edition) {
                const Formula &formula = edition == FormEdition::Count ? row.GetPlanFormula() : row.GetFormula(edition);
                for (const Formula::Operand &operand : formula.operands()) {
                    if (operand.family >= 0 && variant.family(operand.family) && !variant.findRow(operand.family, operand.group, operand.ident))
                        throw Error(u"%1/%2 reads %3/%4/%5, which does not exist"_s.arg(family->GetFamilyNo()).arg(row.GetIdentNo())
                                        .arg(operand.family).arg(operand.group).arg(operand.ident));
                }
            }
        }
    }
}

} // namespace

void writeVariantTemplates(const GlobalInfo &info, const QDir &seed, const QDir &target)
{
    PlainHost host(info);
    for (const ProjectCreateStruct &kind : kinds()) {
        const QString name = templateFor(kind);
        try {
            write(target.filePath(name), kind, host, seed);
            checkOperands(*createVariant({target.filePath(name)}, kind, &host));
        } catch (const Error &error) {
            throw Error(u"%1: %2"_s.arg(name, error.text()));
        }
    }
}
