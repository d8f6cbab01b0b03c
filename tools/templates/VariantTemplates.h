#pragma once

#include "model/families/GlobalInfo.h"

#include <QDir>

// Writes the files from which new variants are made. The tables of data/seed/variant, one for each family, say which
// rows stand in which of them. Makes a variant from each and looks for the rows of data/seed/required.tsv, without
// which the program does not work: BY the family that needs them, FAMILY and ROWS, IN the templates for which that
// holds. Throws Error for a row that can't be made and for one that is missing.
void writeVariantTemplates(const GlobalInfo &info, const QDir &seed, const QDir &target);
