#pragma once

#include "tests/model/StatementHost.h"

// Variants of a plant from the real templates, by months.

inline ProjectCreateStruct monthlyFact(QDate start, int months)
{
    return {.EntType = ProjectCreateStruct::Production,
        .IsFact = true,
        .TimeType = PeriodKind::Month,
        .FromTime = start.addMonths(1),
        .ToTime = start.addMonths(months)};
}

inline ProjectCreateStruct monthlyPlan(int months)
{
    ProjectCreateStruct wishes = monthlyFact(QDate(2013, 1, 1), months);
    wishes.IsFact = false;
    wishes.PlanKind = ProjectCreateStruct::Plan;
    return wishes;
}

inline Owned<TProject> newVariant(const ProjectCreateStruct &wishes)
{
    return createVariant({QStringLiteral(TEMPLATES "/") + templateFor(wishes)}, wishes, &statementHost());
}
