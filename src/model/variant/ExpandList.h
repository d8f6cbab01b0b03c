#pragma once

class TFamily;

// Expands the rows that windows show expanded by default, and collapses all others.
void ApplyExpandedItems(TFamily &family);

// The same for a copy of a variant: its listed rows came with their marks, the totals that it makes itself did not.
void ExpandUnlistedItems(TFamily &family);
