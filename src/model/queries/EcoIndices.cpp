#include "EcoIndices.h"

#include "Queries.h"

#include "model/economy/ChildSums.h"
#include "model/economy/CustomEcoItem.h"
#include "model/economy/EcoFamily.h"
#include "model/economy/ShownValues.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/RevenueRows.h"

namespace {

constexpr Fixed unchanged = Fixed::whole(1);

Fixed sumAt(const TVyrItem &row, int period)
{
    const PeriodRange shown = shownPeriods(row, period);
    return row.GetSum(EcoCode::ReportedSum, shown.from, shown.to);
}

Fixed quantityAt(const TVyrItem &row, int period)
{
    return totalQuantity(row, EcoCode::ReportedQuantity, shownPeriods(row, period));
}
Fixed priceAt(const TVyrItem &row, int period) { return sumAt(row, period) / quantityAt(row, period); }

bool hasIndices(const TVyrItem &row)
{
    return row.GetGroupNo() >= RowGroup::Revenue && row.GetGroupNo() <= (RowGroup::Revenue | RowGroup::Costs);
}
bool hasOneQuantity(const TVyrItem &row) { return !hasRowsBelow(row) || row.HasEcoFlag(EcoFlag::CommonUnit); }
bool takesPart(const TVyrItem &row) { return !row.HasAnyEcoFlag({EcoFlag::OutsideIndices, EcoFlag::SumOnly}); }

// Adds up what `valueOf` answers for the rows that have a quantity of their own.
template<class Value> long double overQuantities(const TVyrItem &row, Value valueOf)
{
    if (hasOneQuantity(row))
        return valueOf(row);
    long double sum = 0;
    forRowsBelow(row, [&](const TVyrItem &part) { sum += takesPart(part) ? overQuantities(part, valueOf) : 0; });
    return sum;
}

// The quantities of one period at the prices of the earlier of the two. A price that is missing there is the other
// one, corrected by the general rise of prices; a rise of 0 leaves such rows out.
long double atEarlierPrices(const TVyrItem &row, int period, int other, long double rise)
{
    return overQuantities(row, [&](const TVyrItem &part) {
        long double price = priceAt(part, std::min(period, other)).toReal();
        if (price == 0 && rise != 0)
            price = period > other ? priceAt(part, period).toReal() / rise : priceAt(part, other).toReal() * rise;
        return quantityAt(part, period).toReal() * price;
    });
}

long double riseOfPrices(const TVyrItem &row, Compared periods)
{
    long double actual = 0, atOldPrices = 0;
    forRowsBelow(row, [&](const TVyrItem &part) {
        const auto worth = [&](int period) {
            return overQuantities(part, [period](const TVyrItem &one) { return sumAt(one, period).toReal(); });
        };
        const long double old = takesPart(part) ? atEarlierPrices(part, periods.current, periods.base, 0) : 0;
        if (old != 0 && worth(periods.base) != 0 && worth(periods.current) != 0) {
            actual += worth(periods.current);
            atOldPrices += old;
        }
    });
    return actual != 0 && atOldPrices != 0 ? actual / atOldPrices : 1;
}

bool hasVolumeEffect(const TVyrItem &cost)
{
    return isCostRow(cost) && !cost.HasEcoFlag(EcoFlag::SumOnly)
        && (cost.GetGroupNo() != RowGroup::Overheads || cost.HasEcoFlag(EcoFlag::Staff));
}

Fixed shownSumOf(const TVyrItem &row, int period) { return row.GetData(period, EcoCode::ShownReportedSum); }

// Without an index, a row has come or gone: it has grown or fallen by the whole.
Fixed growthRate(Fixed index, bool isNow, bool wasBefore)
{
    if (index != Fixed())
        return index - unchanged;
    return isNow ? unchanged : wasBefore ? Fixed() - unchanged : Fixed();
}

std::optional<Fixed> answerGrowth(const TVyrItem &row, int question, Compared periods)
{
    const Compared now{periods.current, periods.current}, before{periods.base, periods.base};
    const Fixed zero;
    switch (question) {
    case EcoQuery::ValueIndex: return valueIndex(row, periods);
    case EcoQuery::VolumeIndex: return volumeIndex(row, periods);
    case EcoQuery::PriceIndex: return priceIndex(row, periods);
    case EcoQuery::GrowthEffect: return GetGrowthFactor(row, periods);
    case EcoQuery::VolumeEffect: return volumeEffect(row, periods);
    case EcoQuery::PriceEffect: {
        const Fixed byVolume = volumeEffect(row, periods);
        return byVolume == zero ? zero : GetGrowthFactor(row, periods) - byVolume;
    }
    case EcoQuery::ValueGrowth:
        return growthRate(
            valueIndex(row, periods), shownSumOf(row, periods.current) != zero, shownSumOf(row, periods.base) != zero);
    case EcoQuery::VolumeGrowth:
        return growthRate(volumeIndex(row, periods), volumeIndex(row, now) != zero, volumeIndex(row, before) != zero);
    case EcoQuery::PriceGrowth: {
        const bool wasBefore = priceIndex(row, before) != zero;
        return growthRate(priceIndex(row, periods), !wasBefore && priceIndex(row, now) != zero, wasBefore);
    }
    default: return std::nullopt;
    }
}

// Mixed enterprises and joined plans may hold a total of costs without the rows that it is made of.
std::vector<const TVyrItem *> singleCosts(const TEcoFamily &family)
{
    const VariantContext &variant = *family.variant();
    const bool totalsToo = variant.GetEntType() == Activity::Mixed || (!variant.GetIsFact() && variant.IsUnion());
    std::vector<const TVyrItem *> costs;
    for (const TVyrItem *row : family.rows()) {
        const int group = row->GetGroupNo();
        const bool counts =
            group == RowGroup::DirectCosts || group == RowGroup::Overheads || (group == RowGroup::Costs && totalsToo);
        if (counts && !row->IsDeleted() && !hasRowsBelow(*row))
            costs.push_back(row);
    }
    if (variant.GetEntType() == Activity::Trade)
        costs.push_back(&requireRow(family, GoodsRow::PurchaseCost));
    return costs;
}

} // namespace

Fixed valueIndex(const TVyrItem &row, Compared periods)
{
    return sumAt(row, periods.current) / sumAt(row, periods.base);
}

Fixed volumeIndex(const TVyrItem &row, Compared periods)
{
    if (!hasIndices(row) || (row.HasEcoFlag(EcoFlag::SumOnly) && row.id() != CostRow::Depreciation.id()))
        return {};
    if (hasOneQuantity(row) || row.HasEcoFlag(EcoFlag::Staff))
        return quantityAt(row, periods.current) / quantityAt(row, periods.base);
    if (const auto parts = row.rowsBelow(); parts.size() == 1)
        return volumeIndex(*parts.front(), periods);
    const long double rise = riseOfPrices(row, periods);
    const long double before = atEarlierPrices(row, periods.base, periods.current, rise);
    return before == 0
        ? Fixed()
        : Fixed::nearest(atEarlierPrices(row, periods.current, periods.base, rise) / before * Fixed::Scale);
}

Fixed priceIndex(const TVyrItem &row, Compared periods)
{
    if (!hasIndices(row))
        return {};
    const Fixed now = priceAt(row, periods.current), before = priceAt(row, periods.base);
    if (hasRowsBelow(row) && now == Fixed() && before == Fixed())
        return valueIndex(row, periods) / volumeIndex(row, periods);
    return now / before;
}

Fixed GetGrowthFactor(const TVyrItem &cost, Compared periods)
{
    const TVyrItem *revenue = cost.variant()->GainTotalItem();
    if (!revenue || (!isCostRow(cost) && !cost.HasEcoFlag(EcoFlag::HasGrowthFactor)))
        return {};
    return shownSumOf(cost, periods.base) * valueIndex(*revenue, periods) - shownSumOf(cost, periods.current);
}

Fixed volumeEffect(const TVyrItem &cost, Compared periods)
{
    const TVyrItem *revenue = cost.variant()->GainTotalItem();
    if (!revenue || !hasVolumeEffect(cost))
        return {};
    if (hasRowsBelow(cost))
        return sumBelow(cost, [&](const TVyrItem &part) {
            return part.HasEcoFlag(EcoFlag::OutsideIndices) ? Fixed() : volumeEffect(part, periods);
        });
    if (cost.GetData(periods.base, EcoCode::SpentQuantity) == Fixed()
        && cost.GetData(periods.current, EcoCode::SpentQuantity) == Fixed())
        return {};
    const Fixed before = shownSumOf(cost, periods.base);
    return before == Fixed() ? before - shownSumOf(cost, periods.current)
                             : before * (volumeIndex(*revenue, periods) - volumeIndex(cost, periods));
}

TEcoFamily::Factors TEcoFamily::growthFactors(Compared periods) const
{
    Factors sums;
    for (const TVyrItem *cost : singleCosts(*this)) {
        const Fixed factor = GetGrowthFactor(*cost, periods);
        (factor > Fixed() ? sums.plus : sums.minus) += factor;
    }
    return sums;
}

void TEcoFamily::CalcSumFactors(int base, PeriodRange periods)
{
    const int step = std::max(variant()->GetLookUpRatio(), 1);
    for (int period = periods.from; period <= periods.to; period += step) {
        const Factors sums = growthFactors({period, base < 0 ? period - step : base});
        FindItem(CostRow::PositiveFactors)->SetData(period, EcoCode::Sum, sums.plus);
        FindItem(CostRow::NegativeFactors)->SetData(period, EcoCode::Sum, sums.minus);
    }
}

Fixed GetSumPlus(const TVyrItem &row, Compared periods)
{
    const auto *costs = dynamic_cast<const TEcoFamily *>(row.GetFamily());
    return costs ? costs->growthFactors(periods).plus : Fixed();
}

Fixed GetSumMinus(const TVyrItem &row, Compared periods)
{
    const auto *costs = dynamic_cast<const TEcoFamily *>(row.GetFamily());
    return costs ? costs->growthFactors(periods).minus : Fixed();
}

std::optional<Param> TCustomEcoItem::GetParam(int question, int period, int code) const
{
    constexpr int CostStructure = 218; // the chart that captions costs by their own names
    switch (question) {
    case EcoQuery::GroupCaption:
        return period == CostStructure && (GetGroupNo() == RowGroup::DirectCosts || GetGroupNo() == RowGroup::Overheads)
            ? GetName()
            : QString();
    case EcoCode::ShownReportedSum:
    case EcoCode::ShownReportedQuantity:
    case EcoCode::ShownReportedPrice: return GetData(period, question);
    case RowQuery::ShownSum:
        if (code >= EcoCode::ShownReportedSum) // the code of the single periods
            code -= code <= EcoCode::ShownReportedPrice ? EcoCode::ShownReportedSum - EcoCode::ReportedSum
                                                        : EcoCode::ShownReportedSum;
        return runningValue(*this, code, period);
    case EcoQuery::HoldsInput: return -int(IsStandard() && !HasAnyEcoFlag({EcoFlag::Vat, EcoFlag::Derived}));
    }
    if (const std::optional<Fixed> growth = answerGrowth(*this, question, {period, code}))
        return *growth;
    return THeaderItem::GetParam(question, period, code);
}
