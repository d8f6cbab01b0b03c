#pragma once

#include "model/rows/ItemParams.h"

class TFamily;
class TVyrItem;

// Finds a standard row, or makes one that an old file lacks: as new variants have it, but for `changes`, and behind the
// others unless these give its place.
TVyrItem &ensureTemplateRow(TFamily &family, ItemId id, const ItemParams &changes = {});
