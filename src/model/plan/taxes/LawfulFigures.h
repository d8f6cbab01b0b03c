#pragma once

#include "base/money/Fixed.h"
#include "model/names/RowKey.h"

// Which of a row's figures the law sets.
enum class Lawful {
    Amount, // a rate in per cent, or roubles
    FederalShare, // of the tax, per cent
    TaxedMovables, // whether the tax is due on movable assets, 1 or 0
};

// What the law sets for that year; nothing for a row that it leaves alone. The table is data/law.inc.
std::optional<Fixed> lawfulFigure(ItemId row, int year, int activity, Lawful figure = Lawful::Amount);

bool areMovablesTaxed(int year); // machines, vehicles and the like, by the property tax
