#pragma once

class TVyrItem;

// Rows that stand open in windows of a kind until the user folds them.
void RegisterExpandedItem(int viewKind, int family, int group, int ident);
void ApplyExpandedItems(TVyrItem &item); // forgets what the user has opened and folded
