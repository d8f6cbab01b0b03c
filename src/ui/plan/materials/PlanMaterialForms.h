#pragma once

// The windows in which a plan's materials are entered: their movements, their opening stocks and their sales.
void registerPlanMaterialViews();
