#pragma once

#include "base/money/Fixed.h"

class TFamily;
class TVyrItem;

// So much of something, and what it is worth.
struct Amount {
    Fixed quantity = {}, value = {};

    constexpr Amount operator+(Amount other) const { return {quantity + other.quantity, value + other.value}; }
    constexpr Amount operator-(Amount other) const { return {quantity - other.quantity, value - other.value}; }
    constexpr bool operator==(const Amount &) const = default;
};

enum class StockMethod {
    Average, // what leaves is worth the average of what was there and what came in
    OpeningFirst, // what was there leaves first, at its own price
};

struct StockStep {
    Amount used, rest; // together they are what was there and what came in
};

// One period of a stock. Taking more than there is leaves a negative rest, valued at the last price.
StockStep carryStock(Amount opening, Amount in, Fixed out, StockMethod method);

// Files an error when the closing stock that the user has typed is not what the period's movements leave. That of the
// last period can't be typed, so it is not checked.
// The same difference can be told of that period's end, or of the start of the next one.
enum class StockAt { End, NextStart };
void compareTypedStock(TVyrItem &row, int period, Fixed expected, Fixed typed, StockAt told = StockAt::End);

// Files an error of period 0 when a family's own opening value differs from the balance sheet's, and takes it back
// when they agree. The two messages may name: own value, money unit, balance, unit, difference, unit. Id 0: no error.
void compareOpening(TFamily &family, Fixed own, Fixed balance, int idLess, int idMore);
void compareOpening(TFamily &family, Fixed own, const TVyrItem &balanceRow, int idLess, int idMore);
