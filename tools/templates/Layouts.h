#pragma once

#include "model/families/GlobalInfo.h"

#include <QDir>

// Writes which lines the printed statement forms have. They follow from the rows of the statements; data/seed/layouts
// has the lines behind which no row stands.
void writeLayouts(const GlobalInfo &info, const QDir &seed, const QDir &target);
