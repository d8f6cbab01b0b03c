#pragma once

#include "model/rows/VyrItem.h"

// What the sum, the quantity or the price of these rows is called: "Численность" for staff, "Ставка" for taxes.
// Rows that call it differently have the general word together. Empty without rows.
QString ValueKindCaption(std::span<const TVyrItem *const> rows, Role role);
