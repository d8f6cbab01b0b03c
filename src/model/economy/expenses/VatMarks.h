#pragma once

#include "model/rows/VyrItem.h"

// Which costs bear VAT that can be deducted. A row is wholly in that base or outside it; a group with neither mark
// leaves it to the rows below.

// Before the row gets these flags: to the rows below, instead of the other mark.
void spreadVatMark(TVyrItem &cost, EcoSet added);
Fixed vatBaseBelow(const TVyrItem &cost, int period); // wages and taxes never count
void markOldOverhead(TVyrItem &cost); // once it is read: old files knew no marks
