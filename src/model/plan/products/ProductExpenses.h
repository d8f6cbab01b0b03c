#pragma once

#include "base/money/Fixed.h"
#include "model/economy/revenue/ExpenseIn.h"

#include <optional>

class TVyrItem;

// Of a planned product, a group or the total; nothing for what is no cost of the plan.
std::optional<Fixed> plannedExpenseIn(const TVyrItem &products, ExpenseIn where, const TVyrItem &expense, int period);
