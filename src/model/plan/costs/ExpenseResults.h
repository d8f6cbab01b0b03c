#pragma once

class CostSources;
class TFamily;

// Once all periods are costed: tells each expense and total what of it was sold, finished or is still in progress.
void storeExpenseResults(const CostSources &sources, TFamily &costs);
