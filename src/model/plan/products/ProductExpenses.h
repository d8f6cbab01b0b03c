#pragma once

#include "base/money/Fixed.h"

#include <optional>

class TVyrItem;

// Answers an ExpenseQuery for a planned product, a group or the total; nothing for the shown ones and other questions.
std::optional<Fixed> plannedExpenseIn(const TVyrItem &products, int question, const TVyrItem &expense, int period);
