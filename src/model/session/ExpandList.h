#pragma once

class TFamily;

// Expands the rows that windows show expanded by default, and collapses all others.
void ApplyExpandedItems(TFamily &family);
