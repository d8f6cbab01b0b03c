#pragma once

#include "ui/economy/RowCommands.h"

// For the materials of a plan of services
RowLook serviceMaterialLook(const TVyrItem &row, const Cell &cell);
RowCommands serviceMaterialCommands();

// The windows in which a plan's materials are entered: their movements, their opening stocks and their sales.
void registerPlanMaterialViews();
