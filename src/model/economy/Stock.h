#pragma once

#include "base/money/Fixed.h"
#include "model/problems/ProblemText.h"

class TFamily;
class TProject;
class TVyrItem;

// So much of something, and what it is worth.
struct Amount {
    Fixed quantity = {}, value = {};

    constexpr Amount operator+(Amount other) const { return {quantity + other.quantity, value + other.value}; }
    constexpr Amount operator-(Amount other) const { return {quantity - other.quantity, value - other.value}; }
    constexpr bool operator==(const Amount &) const = default;
};

struct StockStep {
    Amount used, rest; // together they are what was there and what came in
};

// Whether a period leaves nothing. It then takes all of the value too, even if nothing is used in it.
bool endsStock(Amount opening, Amount in, Fixed out);

// One period of a stock. What was there leaves first, at its own price; what is taken beyond that costs the period's
// purchase price, or without a purchase the nearest one, even if there is no more. The rest is then below zero, and
// what later purchases cost more or less than that stays in it, as does what a supplier takes back at another price.
// The period that ends the stock takes that difference too: an empty stock is worth nothing. What it holds all the
// same, such as customs paid ahead, belongs to all that comes in next.
StockStep carryStock(Amount opening, Amount in, Fixed out, Fixed nearestPrice);

// The last price that is known in a period, or before there was any, the first one to come. `priceIn` answers that of
// any period, or 0.
template<class PriceIn> auto nearestPrice(int period, int lastPeriod, PriceIn priceIn)
{
    using Price = decltype(priceIn(period));
    for (int earlier = period; earlier >= 0; --earlier) {
        if (const Price price = priceIn(earlier); price != Price())
            return price;
    }
    for (int later = period + 1; later <= lastPeriod; ++later) {
        if (const Price price = priceIn(later); price != Price())
            return price;
    }
    return Price();
}

// Whether something leaves before a period that has no price by then: a later purchase tells what it has cost.
template<class PriceIn, class LeavingIn> bool isPricedLater(int period, PriceIn priceIn, LeavingIn leavingIn)
{
    for (int earlier = 0; earlier < period; ++earlier) {
        if (priceIn(earlier) != Fixed())
            return false;
        if (earlier > 0 && leavingIn(earlier) != Fixed())
            return true;
    }
    return false;
}

// Facts report a shortage in the period in which it begins, plans wherever it grows. Down to the limit, what is missing
// is a rest of rounding.
bool shortageBegins(Fixed opening, Fixed closing, Fixed limit = {});
bool shortageGrows(Fixed opening, Fixed closing, Fixed limit = {});

// Where stocks are typed by hand, the one at the end of a period is typed as the opening stock of the next. This is
// what a period ends with: the typed stock, or what the movements leave while nobody has typed one.
Amount closingStock(const TVyrItem &row, int period, Amount expected, Amount typed);

// Facts work their stocks out, or have them typed. The option tells: of materials, or of what is sold.
void calculateStocks(TProject &facts, char option, bool on);
TVyrItem *totalOfStocks(const TProject &facts, char option); // the row above all that the option concerns

// The opening stock is always typed. That of the last period can't be: it has no next one.
bool takesTypedStock(const TVyrItem &row, int period, bool areCalculated);

// Whether the typed stock is a problem. A blank one is missed as soon as something is entered for a later period,
// unless it would be a shortage, which nobody can type.
bool isWrongStock(const TVyrItem &row, int period, Amount expected, Amount typed);
int lastPeriodWithEntries(const TFamily &family); // 0: there are none

// Files an error when the closing stock that the user has typed is not what the period's movements leave.
// The same difference can be told of that period's end, or of the start of the next one.
enum class StockAt { End, NextStart };
void compareTypedStock(TVyrItem &row, int period, Fixed expected, Fixed typed, StockAt told = StockAt::End);

// A problem that names an opening value, the money unit, the balance sheet's value and the unit, some also the
// difference and the unit. By default there is none.
struct OpeningProblem : ProblemText {
    constexpr OpeningProblem() : ProblemText() { }
    consteval OpeningProblem(const ProblemText &problem) : ProblemText(problem)
    {
        constexpr Argument Amount = Argument::Amount, Unit = Argument::Text;
        if (!takes({Amount, Unit, Amount, Unit}) && !takes({Amount, Unit, Amount, Unit, Amount, Unit}))
            throw "the text of this problem names something else";
    }
};

// A copy that starts when all entries have ended opens with what they leave, also where nobody has typed that.
struct StockCodes {
    int stock, closing;
};
void openWithClosingStocks(const TVyrItem &source, TVyrItem &copy, std::initializer_list<StockCodes> stocks);

// Files an error of period 0 when a family's own opening value differs from the balance sheet's, and takes it back
// when they agree.
void compareOpening(TFamily &family, Fixed own, Fixed balance, OpeningProblem less, OpeningProblem more);
void compareOpening(TFamily &family, Fixed own, const TVyrItem &balanceRow, OpeningProblem less, OpeningProblem more);
