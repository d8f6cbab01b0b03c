#pragma once

#include <QStringView>

// Below, at or above 0: how two texts stand in a Russian list, whatever their case.
// A binary search finds only what was sorted by the same order, so there is one for all.
int compareTexts(QStringView one, QStringView other);
