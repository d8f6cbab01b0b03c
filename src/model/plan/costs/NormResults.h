#pragma once

class Norm;
class TPlanProductItem;

// Work in progress by percentage: norm, consumption, percentage and what the plan opens with depend on each other.
// These functions say which of them follow from what was entered.

// Before an evaluation reads the norm. If another figure follows than before, all stay as they are shown.
void chooseResult(Norm &norm, const TPlanProductItem &product);

// Of period 1, in a plan that opens with work in progress. Unless it was entered, it follows like that of any period:
// what is in progress at the start is none of this resource, as long as nobody has entered how much it is.
double firstConsumption(const Norm &norm, const TPlanProductItem &product);
