#pragma once

#include "ui/views/TableSpec.h"

// How the rows of statements look, and which of them a window lists. Both depend on the form of the period.

// How much detail the balance sheet shows.
namespace BalanceView {
enum Type : int { Standard, Extended, Full };
}

RowLook finLook(const TVyrItem &row, const Cell &cell);
bool finListed(const TVyrItem &row, const Cell &cell);
int finOrder(const TVyrItem &row, int period);
QString finLineCode(const TVyrItem &row, int period);
bool finStoredLast(const TVyrItem &row, const Cell &cell);
QString finRefusal(const TVyrItem &row, const Cell &cell, Fixed value);
