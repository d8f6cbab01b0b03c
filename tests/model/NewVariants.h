#pragma once

#include "model/economy/ServiceFamily.h"
#include "model/names/Groups.h"
#include "model/variant/Project.h"

// What new variants are made from: the wishes of a user, and a template.

// `first` and `last` are the days after the first and after the last period.
inline ProjectCreateStruct wishesFor(bool isFact, int activity, PeriodKind kind, QDate first, QDate last,
    const QString &name = QStringLiteral("Отчетность"))
{
    return {.EntType = activity,
        .ActivityCode = activity,
        .IsFact = isFact,
        .PlanKind = isFact ? ProjectCreateStruct::FactVariant : ProjectCreateStruct::Plan,
        .TimeType = kind,
        .FromTime = first,
        .ToTime = last,
        .PrjName = name};
}

// A template with one family and the row that users fill in it.
inline void writeTemplate(const QString &fileName)
{
    auto project = makeOwned<TProject>();
    project->fromTime = project->toTime = QDate(2001, 1, 1);
    project->isFact = fileName.endsWith(QStringLiteral("FCT"));
    project->SetIsCreateNewProject(true);
    project->InitPeriods();
    auto &family = project->add(makeOwned<TServiceFamily>());
    family.ensureRow({.className = "TRateItem", .id = {RowGroup::Rates, 1}, .name = u"Ставка рефинансирования"});
    project->SaveToFile(fileName);
}
