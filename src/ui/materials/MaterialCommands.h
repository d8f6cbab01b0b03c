#pragma once

#include "ui/economy/Aggregation.h"

// The commands that change which materials a variant has. The windows of materials share them.

RowCommands materialCommands(const VariantContext &variant); // add, change, delete
QList<ViewButton> materialGroupCommands(); // the characteristics of a standard group; quantities of the user's groups
ViewButton aggregatesMaterials(const VariantContext &variant);
Dragging draggingOfMaterials();
