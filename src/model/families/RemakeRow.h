#pragma once

#include "model/rows/ItemParams.h"

class TFamily;
class TVyrItem;

// Steps of the conversions of old files, for rows that are read but not yet linked into a tree.

// The same row in another class or family, with `changes` made to it. The old one ends.
TVyrItem &remakeRow(TVyrItem &old, TFamily &family, const char *className, const ItemParams &changes = {});
TVyrItem &changeClass( // unless it is of that class
    TVyrItem &row, const char *className, const ItemParams &changes = {});
void renumberRow(TVyrItem &row, ItemId id); // the rows below it follow
void removeRows(TFamily &family, std::span<const ItemId> ids); // as far as it has them
