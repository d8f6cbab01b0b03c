#include "Stock.h"

#include "PeriodText.h"

#include "EcoCode.h"
#include "expenses/ExpensesItem.h"

#include "model/families/Family.h"
#include "model/names/CostRows.h"
#include "model/names/Options.h"
#include "model/problems/ProblemTable.h"
#include "model/rows/CopyPeriods.h"
#include "model/variant/Project.h"

namespace {

Fixed worthOf(Fixed quantity, Amount lot) { return Fixed::muldiv(lot.value, quantity, lot.quantity); }

Fixed costOf(Fixed out, Amount opening, Amount in, Fixed nearestPrice)
{
    if (out == Fixed())
        return {};
    if (opening.quantity > Fixed() && out <= opening.quantity)
        return worthOf(out, opening);
    if (opening.quantity == Fixed() && in.quantity > Fixed())
        return worthOf(out, opening + in);
    const bool isPriced = opening.quantity == Fixed() && nearestPrice != Fixed();
    const Amount there = opening.quantity < Fixed() || isPriced ? Amount() : opening;
    const Fixed beyond = out - there.quantity;
    return there.value + (in.quantity > Fixed() ? worthOf(beyond, in) : beyond * nearestPrice);
}

} // namespace

bool endsStock(Amount opening, Amount in, Fixed out)
{
    const bool hasMoved = opening.quantity != Fixed() || in.quantity != Fixed();
    return hasMoved && out == opening.quantity + in.quantity;
}

StockStep carryStock(Amount opening, Amount in, Fixed out, Fixed nearestPrice)
{
    const Amount all = opening + in;
    const Amount used{out, endsStock(opening, in, out) ? all.value : costOf(out, opening, in, nearestPrice)};
    return {used, all - used};
}

bool shortageBegins(Fixed opening, Fixed closing, Fixed limit) { return closing < limit && opening >= limit; }

bool shortageGrows(Fixed opening, Fixed closing, Fixed limit)
{
    return shortageBegins(opening, closing, limit) || (closing < limit && closing < opening + limit);
}

void compareOpening(TFamily &family, Fixed own, Fixed balance, OpeningProblem less, OpeningProblem more)
{
    family.errors.DeleteAll({less, more});
    const VariantContext &variant = *family.variant();
    own = own.inUnits(variant.GetScaleValue());
    balance = balance.inUnits(variant.GetScaleValue());
    const ProblemText problem = own < balance ? less : own > balance ? more : OpeningProblem();
    if (!problem.text)
        return;
    const QString unit = variant.GetMoneyUnitCaption().toLower();
    const Fixed difference = std::max(own, balance) - std::min(own, balance);
    const auto shown = [](Fixed amount) { return ProblemText::shown(amount); };
    family.errors.Add({.MessageID = problem.number,
        .Text = problem.filled({shown(own), unit, shown(balance), unit, shown(difference), unit})});
}

void compareOpening(TFamily &family, Fixed own, const TVyrItem &balanceRow, OpeningProblem less, OpeningProblem more)
{
    compareOpening(family, own, balanceRow.GetData(0, EcoCode::Sum), less, more);
}

namespace {

// What norms give follows the products.
bool mayHoldEntries(const TVyrItem &row, const ValueColumn &column)
{
    const bool isAmount = column.entered && !column.real && (column.role == Role::Sum || column.role == Role::Quantity);
    const bool isUse = column.column == EcoColumn::Sum || column.column == EcoColumn::Quantity;
    return isAmount && !row.isBlank(column.column)
        && !(isUse && row.goesByNorms() && dynamic_cast<const TExpensesItem *>(&row));
}

// Only what can be typed: what is worked out, as the base of a rate, may still be that of before the last edit. A stock
// in which nothing has moved may have been carried on.
bool isEntry(const TVyrItem &row, const ValueColumn &column, int period)
{
    const Fixed value = row.value(period, column.column);
    const bool isStock = column.firstPeriod == 0;
    return value != Fixed() && row.CanStoreValue(period, column.code)
        && !(isStock && value == row.value(period - 1, column.column));
}

} // namespace

int lastPeriodWithEntries(const TFamily &family)
{
    int last = 0;
    for (const TVyrItem *row : family.rows()) {
        if (row->IsDeleted())
            continue;
        for (const ValueColumn &column : row->rowClass().columns) {
            int period = mayHoldEntries(*row, column) ? row->lastPeriod() : 0;
            while (period > last && !isEntry(*row, column, period))
                --period;
            last = std::max(last, period);
        }
    }
    return last;
}

Amount closingStock(const TVyrItem &row, int period, Amount expected, Amount typed)
{
    if (period >= row.lastPeriod()) // it has no next period to type it in
        return expected;
    return typed == Amount() ? expected : typed;
}

TVyrItem *totalOfStocks(const TProject &facts, char option)
{
    return option == Option::CalculatedMaterialStocks ? facts.findRow(CostRow::Materials) : facts.GainTotalItem();
}

// Typed stocks begin with those that were worked out, but for the last one, which nobody can type.
void calculateStocks(TProject &facts, char option, bool on)
{
    TVyrItem *const stocks = totalOfStocks(facts, option);
    if (!stocks || facts.hasOption(option) == on)
        return;
    facts.command([&] {
        facts.setOption(option, on);
        facts.SetDataChanged(true);
        stocks->RecalcStocks(1);
        facts.RecalcProject(stocks->GetFamily()->GetFamilyNo(), 0); // its checks are others now
    });
}

bool takesTypedStock(const TVyrItem &row, int period, bool areCalculated)
{
    return period == 0 || (!areCalculated && period < row.lastPeriod());
}

bool isWrongStock(const TVyrItem &row, int period, Amount expected, Amount typed)
{
    if (typed == expected || period >= row.lastPeriod())
        return false;
    if (typed != Amount())
        return true;
    const bool isShortage = expected.quantity < Fixed() || expected.value < Fixed(); // a problem of its own
    return !isShortage && period < row.variant()->lastPeriodWithEntries();
}

void compareTypedStock(TVyrItem &row, int period, Fixed expected, Fixed typed, StockAt told)
{
    if (!isWrongStock(row, period, {.quantity = expected}, {.quantity = typed}))
        return;

    const QString when = PeriodText(row, told == StockAt::End ? period : period + 1, MonthCase::Genitive);
    if (told == StockAt::End)
        row.AddError(period, Problem::ClosingStockDiffers, row.GetName(), when, expected, typed);
    else
        row.AddError(period, Problem::OpeningStockDiffers, row.GetName(), when, typed, expected);
}

void openWithClosingStocks(const TVyrItem &source, TVyrItem &copy, std::initializer_list<StockCodes> stocks)
{
    const UpdateLock lock(copy);
    if (copy.variant()->periods().GetMaxDate() <= source.variant()->periods().GetDate(0)) {
        for (const StockCodes &codes : stocks) // what was there at the start goes on, but nobody can type the last one
            copy.SetData(copy.lastPeriod(), codes.stock, {});
    }
    const int start = laterStart(*source.variant(), *copy.variant());
    if (start == 0 || start < source.variant()->lastPeriodWithEntries())
        return;
    for (const StockCodes &codes : stocks) // a shortage is no stock to open with
        copy.SetData(0, codes.stock, std::max(source.GetData(start, codes.closing), Fixed()));
}
