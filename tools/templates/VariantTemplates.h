#pragma once

#include "model/objects/GlobalInfo.h"

#include <QDir>

// Writes the files from which new variants are made. The tables of data/seed/variant, one for each family, say which
// rows stand in which of them. Throws Error for a row that can't be made, and for a template from which no variant comes.
void writeVariantTemplates(const GlobalInfo &info, const QDir &seed, const QDir &target);
