#pragma once

#include <QStringView>

// Compares two texts in Russian alphabetical order, ignoring case: negative, 0 or positive. All sorted lists use this
// one order.
int compareTexts(QStringView one, QStringView other);
