#include "EcoIndices.h"
#include "ExpenseIn.h"
#include "Queries.h"
#include "SeriesCaptions.h"

#include "model/economy/ChildSums.h"
#include "model/economy/ShownValues.h"
#include "model/economy/revenue/ServiceItems.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/plan/costs/CostPriceFamily.h"
#include "model/plan/products/PlanProductItem.h"
#include "model/plan/products/TotalGainItem.h"
#include "model/rows/ItemSums.h"

// Rows are asked for a caption with a table of the analysis in the place of the code, and its line in that of the
// period.

namespace {

// How an ExpenseQuery wants its amount: in full, or in the displayed money unit, of the period or of the displayed one.
enum class Shown { No, Period, Periods };

constexpr struct {
    int question;
    ExpenseIn where;
    Shown shown = Shown::No;
} expenseQueries[] = {
    {ExpenseQuery::InOneUnit, ExpenseIn::OneUnit},
    {ExpenseQuery::InSales, ExpenseIn::Sales},
    {ExpenseQuery::InOwnOutput, ExpenseIn::OwnOutput},
    {ExpenseQuery::ShownInOwnOutput, ExpenseIn::OwnOutput, Shown::Periods},
    {ExpenseQuery::Consumed, ExpenseIn::Consumption},
    {ExpenseQuery::ShownConsumed, ExpenseIn::Consumption, Shown::Period},
    {ExpenseQuery::InProgress, ExpenseIn::WorkInProgress},
    {ExpenseQuery::ShownInProgress, ExpenseIn::WorkInProgress, Shown::Period},
    {ExpenseQuery::MineralTax, ExpenseIn::MineralTax},
    {ExpenseQuery::InOutput, ExpenseIn::Output},
    {ExpenseQuery::ShownInOutput, ExpenseIn::Output, Shown::Periods},
    {ExpenseQuery::InFinalOutput, ExpenseIn::FinalOutput},
};

auto findExpenseQuery(int question)
{
    return std::ranges::find(expenseQueries, question, [](const auto &query) { return query.question; });
}

long double shownTotal(const TVyrItem &row, int code, int period) { return GetYearSum(row, code, period).toReal(); }

// Adds up what `valueOf` answers for the products and groups that have one unit.
template<class Value> long double overProducts(const TVyrItem &row, Value valueOf)
{
    if (row.HasEcoFlag(EcoFlag::CommonUnit))
        return valueOf(row);
    long double sum = 0;
    forRowsBelow(row, [&](const TVyrItem &part) {
        sum += part.HasAnyEcoFlag({EcoFlag::SumOnly, EcoFlag::OutsideIndices}) ? 0 : overProducts(part, valueOf);
    });
    return sum;
}

// The revenue of what was sold in both periods, against the same sales at the old prices.
long double productPriceLevel(const TVyrItem &group, Compared periods)
{
    long double revenue = 0, atOldPrices = 0;
    forRowsBelow(group, [&](const TVyrItem &part) {
        if (shownTotal(part, EcoCode::Sum, periods.base) == 0 || shownTotal(part, EcoCode::Sum, periods.current) == 0)
            return;
        revenue += shownTotal(part, EcoCode::Sum, periods.current);
        atOldPrices += overProducts(part, [periods](const TVyrItem &one) {
            const Fixed price =
                GetYearSum(one, EcoCode::Sum, periods.base) / GetYearSum(one, EcoCode::Quantity, periods.base);
            return shownTotal(one, EcoCode::Quantity, periods.current) * price.toReal();
        });
    });
    return revenue != 0 && atOldPrices != 0 ? revenue / atOldPrices : 1;
}

// The output of one period at the prices of the earlier of the two; a missing price follows from the later one.
long double outputAtEarlierPrices(const TVyrItem &group, int period, int other, long double level)
{
    return overProducts(group, [=](const TVyrItem &one) {
        long double price = one.GetData(std::min(period, other), EcoCode::Price).toReal();
        if (price == 0) {
            const long double later = one.GetData(std::max(period, other), EcoCode::Price).toReal();
            price = other < period ? later / level : later * level;
        }
        return shownTotal(one, ProductCode::Produced, period) * price;
    });
}

Fixed productionIndex(const TVyrItem &row, Compared periods)
{
    const Fixed plain =
        row.GetData(periods.current, ProductCode::Produced) / row.GetData(periods.base, ProductCode::Produced);
    if (row.HasEcoFlag(EcoFlag::CommonUnit)) {
        const Fixed shown = row.GetData(periods.current, ProductCode::ShownProduced)
            / row.GetData(periods.base, ProductCode::ShownProduced);
        return shown != Fixed() ? shown : plain;
    }
    if (row.branches().size() == 1)
        return productionIndex(*row.branches().front(), periods);
    const long double level = productPriceLevel(row, periods);
    const long double before = outputAtEarlierPrices(row, periods.base, periods.current, level);
    const long double now = outputAtEarlierPrices(row, periods.current, periods.base, level);
    return before != 0 ? Fixed::nearest(now / before * Fixed::Scale) : plain;
}

QString semiProductLineCaption(const TPlanProductItem &product, int line)
{
    constexpr std::pair<int, const char16_t *> captions[] = {{EcoCode::Quantity, u"Реализовано"},
        {ProductCode::Produced, u"Произведено"}, {ProductCode::UsedAsSemi, u"Использовано"},
        {ProductCode::Stock, u"Остаток на конец периода"},
        {ProductCode::ShownOpeningStock, u"Остаток на начало периода"}};
    for (const auto &[code, text] : captions) {
        if (code == line)
            return QStringLiteral("%1. %2").arg(product.GetName(), QString::fromUtf16(text));
    }
    const TVyrItem *semi =
        line >= FirstUserRowIdent ? product.GetFamily()->FindItem(ItemId::of(RowGroup::Revenue, line)) : nullptr;
    return semi ? QStringLiteral("%1. Использовано на \"%2\"").arg(semi->GetName(), product.GetName())
                : product.GetName();
}

} // namespace

std::optional<Param> TGainItem::GetParam(int question, int first, int second) const
{
    const auto query = findExpenseQuery(question);
    if (query == std::end(expenseQueries))
        return TPlanEcoItem::GetParam(question, first, second);
    const ItemId id = ItemId::of(first >> 16, first & 0xFFFF);
    const TVyrItem *expense = variant()->findRow(id.in(Family::Costs));
    if (!expense)
        return Fixed();
    if (query->shown == Shown::No)
        return expenseIn(*this, query->where, *expense, second);
    Fixed sum;
    for (int period : query->shown == Shown::Periods ? shownPeriods(*this, second) : PeriodRange{second, second}) {
        const std::optional<Fixed> amount = expenseIn(*this, query->where, *expense, period);
        if (!amount)
            return std::nullopt;
        sum += amount->inUnits(variant()->GetLookUpScaleValue());
    }
    return sum;
}

std::optional<Param> TCostPriceFamily::GetParam(int question, int code, int period) const
{
    if (findExpenseQuery(question) != std::end(expenseQueries))
        return requireRow(*this, RevenueRow::Total).GetParam(question, code, period);
    const auto byNorms = [&] {
        return sumBelow(requireRow(*this, CostRow::Direct), period,
            code == EcoCode::ReportedSum ? EcoCode::ReportedByNorms : EcoCode::SpentByNorms);
    };
    switch (question) {
    case CostQuery::ByNorms: return byNorms();
    case CostQuery::WithoutNorms: return GetRootItem()->GetData(period, code) - byNorms();
    default: return TPlanBaseExpensesFamily::GetParam(question, code, period);
    }
}

std::optional<Param> TCustomProductItem::GetParam(int question, int period, int code) const
{
    switch (question) {
    case RowQuery::Name: return captionOfSeries(*this, code, period);
    case EcoQuery::GroupCaption: return code == ProductStructure ? GetName() : QString();
    case ProductQuery::ProductionIndex: return productionIndex(*this, {.current = code, .base = period});
    default: return TGainItem::GetParam(question, period, code);
    }
}

std::optional<Param> TPlanProductItem::GetParam(int question, int period, int code) const
{
    switch (question) {
    case RowQuery::Name:
        if (code == SemiProductFlow)
            return semiProductLineCaption(*this, period);
        if (code == ProductStructure && !semiProductNorms().empty())
            return QStringLiteral("Полуфабрикаты собственного производства");
        break;
    case ProductQuery::Consumers: return consumers();
    case ProductQuery::IsPlanned: return 1;
    }
    return TProductItem::GetParam(question, period, code);
}

std::optional<Param> TTotalGainItem::GetParam(int question, int period, int code) const
{
    if (question != RowQuery::Name || code != UnfinishedStocks)
        return TCustomProductItem::GetParam(question, period, code);
    return period == ProductCode::InProgress    ? QStringLiteral("Прочие затраты в незавершенном производстве")
        : period == ProductCode::SemiStockValue ? QStringLiteral("Полуфабрикаты собственного производства")
                                                : QString();
}

std::optional<Param> TServiceGainItem::GetParam(int question, int period, int code) const
{
    switch (question) {
    case RowQuery::Name: return captionOfSeries(*this, code, period);
    case EcoQuery::GroupCaption: return code == ServiceStructure ? GetName() : QString();
    default: return TGainItem::GetParam(question, period, code);
    }
}
