#pragma once

#include "model/rows/PeriodRange.h"

#include <QStringList>

class TProject;

// The errors and warnings of a variant's data, without those that the user has hidden.

int GetProblemCount(const TProject &project);

// Those of some periods as numbered lines under their headings, or one line which says that there are none.
QStringList problemLines(const TProject &project, PeriodRange periods);
