#pragma once

class TVyrItem;

// Files an error of a row whose amounts are in another currency than the variant's, or takes it back. No exchange rates
// are known, so such amounts count as they are.
void checkCurrency(TVyrItem &row, int currency);
