#include "ShownValues.h"

#include "CustomEcoItem.h"

#include "model/rows/ItemSums.h"
#include "model/variant/Project.h"

namespace {

bool isAveraged(const TVyrItem &row, Kind kind)
{
    return kind == Kind::Salary || (kind == Kind::Quantity && row.HasEcoFlag(EcoFlag::AtEndOfInterval));
}

// Amounts add up, head counts are averaged. The two codes before that of a price are its sum and its quantity.
template<class MoneySum> Fixed overPeriods(const TVyrItem &row, int code, PeriodRange periods, MoneySum moneySum)
{
    const Kind kind = row.GetValueKind(code);
    if (kind == Kind::Money)
        return moneySum(code);
    if (kind == Kind::Price || kind == Kind::Total)
        return moneySum(code - 2) / overPeriods(row, code - 1, periods, moneySum);
    if (kind != Kind::Quantity && kind != Kind::Salary)
        return {};
    const Fixed sum = row.GetSum(code, periods.from, periods.to);
    return isAveraged(row, kind) && periods.from < periods.to ? sum / Fixed::whole(periods.to - periods.from + 1) : sum;
}

} // namespace

PeriodRange shownPeriods(const TVyrItem &row, int last)
{
    return {std::max(last - row.variant()->GetLookUpRatio() + 1, 1), last};
}

PeriodRange yearToDate(const TVyrItem &row, int last)
{
    const auto *project = dynamic_cast<const TProject *>(row.variant());
    if (!project || project->analysis.perPeriod != AnalysisSettings::SinceYearBegan)
        return shownPeriods(row, last);
    const TDateManager &calendar = project->periods();
    return {std::max(calendar.GetYearStartIndex(calendar.GetDate(last)), 1), last};
}

Fixed totalQuantity(const TVyrItem &row, int code, PeriodRange periods)
{
    if (row.HasAnyEcoFlag({EcoFlag::SumOnly, EcoFlag::Deleted}))
        return {};
    Fixed sum;
    int filled = 0;
    for (int period : PeriodRange{periods.from, std::min(periods.to, row.lastPeriod())}) {
        const Fixed quantity = row.GetData(period, code);
        sum += quantity;
        filled += quantity != Fixed();
    }
    return row.HasEcoFlag(EcoFlag::AtEndOfInterval) && filled > 1 ? sum / Fixed::whole(filled) : sum;
}

Fixed shownValue(const TVyrItem &row, AmountCodes codes, Role role, PeriodRange periods)
{
    if (role == Role::Sum)
        return GetWeightedSum(row, codes.sum, periods.from, periods.to);
    if (role == Role::Price)
        return shownValue(row, codes, Role::Sum, periods) / shownValue(row, codes, Role::Quantity, periods);
    const Fixed quantity = totalQuantity(row, codes.quantity, periods);
    const long double scale = row.variant()->GetLookUpScaleValue();
    // Without a unit it is money.
    return row.HasEcoFlag(EcoFlag::CommonUnit) || scale == 0 ? quantity : quantity.inUnits(scale);
}

Fixed runningValue(const TVyrItem &row, int code, int last)
{
    const PeriodRange periods{row.variant()->GetLookUpFromIndex() - row.variant()->GetLookUpRatio() + 1, last};
    return overPeriods(
        row, code, periods, [&](int money) { return GetWeightedSum(row, money, periods.from, periods.to); });
}

Fixed TCustomEcoItem::GetIntervalValue(int code, int from, int to) const
{
    if (const Kind kind = GetValueKind(code);
        kind != Kind::None && !isMoney(kind) && kind != Kind::Quantity && kind != Kind::Salary)
        return GetData(to, code);
    const PeriodRange periods{std::max(from + 1, 1), std::min(to, lastPeriod())};
    return overPeriods(*this, code, periods, [&](int money) { return GetSum(money, periods.from, periods.to); });
}
