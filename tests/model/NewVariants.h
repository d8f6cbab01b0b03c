#pragma once

#include "model/names/Groups.h"
#include "model/variant/Project.h"

// The wishes from which a new variant is made. `first` and `last` are the days after the first and after the last
// period.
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

// The day on which the enterprise began to work; invalid: not given.
inline ProjectCreateStruct withWorkStart(ProjectCreateStruct wishes, QDate workStart)
{
    OptionLetters letters = lettersOf(wishes.FlagLetters);
    letters.set(std::uint8_t(Option::HasWorkStart), workStart.isValid());
    wishes.FlagLetters = textOf(letters);
    wishes.BeginningWorkDate = workStart;
    return wishes;
}
