#pragma once

#include "base/libraries/ProjectCreateStruct.h"

// The periods of a variant as users name them: by the days on which the first and the last one begin.
struct VariantPeriods {
    PeriodKind kind = PeriodKind::Quarter;
    QDate first = {}, last = {};

    static VariantPeriods usual(PeriodKind kind, bool isFact, QDate today); // what a new variant most often has
    static VariantPeriods of(const ProjectCreateStruct &params);
    void store(ProjectCreateStruct &params) const;

    QString problem(bool isFact) const; // why no variant can have them; empty when it can
};
