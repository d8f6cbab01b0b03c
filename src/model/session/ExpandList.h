#pragma once

class TFamily;

// Opens the rows that stand open in windows of a kind until the user folds them, and closes all others.
void ApplyExpandedItems(TFamily &family);
