#pragma once

#include "GainItem.h"
#include "ProductCode.h"

struct CostPool;

// Appends the columns in which a service keeps its cost to those that its class stores.
template<std::size_t Count> constexpr auto withServiceCosts(const std::array<ValueColumn, Count> &columns)
{
    const int first = std::ranges::max(columns, {}, &ValueColumn::column).column + 1;
    const auto worked = [first](int code, int place) {
        return ValueColumn{.code = code,
            .column = first + place,
            .entered = false,
            .real = code == ProductCode::IndirectShare,
            .stored = false};
    };
    return withColumns(columns,
        {worked(ProductCode::IndirectShare, 0), worked(ProductCode::CostOfSales, 1),
            worked(ProductCode::SoldWithoutOverheads, 2), worked(ProductCode::WageContributions, 3)});
}

inline constexpr auto serviceColumns = withServiceCosts(ecoColumns);

// A service, a group of services or their total. What is rendered is sold at once, so it has neither output nor stock;
// its costs go by the codes of ProductCode. Its columns end withServiceCosts.
class TServiceGainItem : public TGainItem {
public:
    using TGainItem::TGainItem;

    void CalcCostOneRealize(PeriodRange periods) override; // once the costs are evaluated

    Fixed GetData(int period, int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

private:
    void bearCosts(PeriodRange periods, std::span<const CostPool> pools, const TVyrItem &revenue);
};
