#pragma once

#include "EcoTables.h"
#include "RowCommands.h"

#include "model/economy/EcoCode.h"

// What the windows of costs share, in facts and plans.

// One sum in each period for the direct costs and the overheads under `total`. Wages are shown as one line each, under
// the captions of the variant's activity: their rows have a window of their own.
TableSpec costTable(TVyrItem &total, const QString &caption = {});

// Variable costs that are entered by products, in a window of norms.
bool isEnteredByNorms(const TVyrItem &row);
// The button. Who types into one of those codes of such a row is sent to it, and so is the last line.
void addNorms(TableSpec &table, const QString &hint, std::vector<int> codes = {EcoCode::Sum},
    int viewKind = View::VariableCostNorms);
ViewButton offersNorms(const QString &text, int viewKind = View::VariableCostNorms); // the command

bool isOtherVariableCost(const TVyrItem &row); // that group, or a row in it
ViewButton changesGroupEntry(RowTest offered); // how the costs of the current row's group are entered

// Where a new row goes: costs lie two levels deep below their section. Wages and taxes take no rows here.
TVyrItem *costParent(TVyrItem &current);
TVyrItem *nextCostPlace(const TVyrItem &place); // for InsertRules: nothing above direct costs and the sections
