#pragma once

class TFamily;

// Rows that stand open in windows of a kind until the user folds them.
void RegisterExpandedItem(int viewKind, int family, int group, int ident);
void ApplyExpandedItems(TFamily &family); // forgets which of its rows the user has opened and folded
