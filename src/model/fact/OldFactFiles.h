#pragma once

#include "model/names/RowKey.h"

class TFamily;

// Brings the economic families of fact variants from older files into today's shape. Nothing happens to others.

bool isOldVariableCost(ItemId id); // those files had standard numbers for some variable costs of the user

// Once the family's rows are read
void convertOldRevenue(TFamily &revenue);
void convertOldCosts(TFamily &costs);
void convertOldProductionCosts(TFamily &costs);
void convertOldTradeCosts(TFamily &costs);

// When it is parsed: the other families stand too
void completeOldRevenue(TFamily &revenue);
void completeOldCosts(TFamily &costs);
void completeOldProductionCosts(TFamily &costs);
void completeOldProfit(TFamily &profit);
void completeOldProfitUse(TFamily &use);
