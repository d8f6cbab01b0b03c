#include "PlanRevenueItems.h"

#include "base/money/Percent.h"
#include "model/economy/ChildSums.h"
#include "model/economy/GeneralVatRate.h"
#include "model/economy/PeriodText.h"
#include "model/problems/ProblemTable.h"

namespace {

constexpr int ServiceVatColumn = 4; // files hold one before it that nothing uses

constexpr auto planServiceColumns = withServiceCosts(withColumns(ecoColumns,
    {
        sumColumn(EcoCode::Vat, ServiceVatColumn),
        sumColumn(OnlyPartnerCode::SoldSum, EcoColumn::Sum),
        quantityColumn(OnlyPartnerCode::SoldQuantity, EcoColumn::Quantity),
        priceColumn(OnlyPartnerCode::SoldPrice, EcoColumn::Price),
    }));
constexpr auto simpleGainColumns = withColumns(oneValueColumns, {sumColumn(OnlyPartnerCode::SoldSum, EcoColumn::Sum)});

int storedServiceColumns(int) { return ServiceVatColumn + 1; }

constexpr RowClass planRevenueClasses[] = {
    {"TPlanMainServiceItem", makeRow<TPlanMainServiceItem>, planServiceColumns, storedServiceColumns},
    {TPlanServiceItem::ClassName, makeRow<TPlanServiceItem>, planServiceColumns, storedServiceColumns},
    {TPlanSimpleGainItem::ClassName, makeRow<TPlanSimpleGainItem>, simpleGainColumns},
};

Fixed vatOnRevenue(const TCustomEcoItem &row, int period) { return percentOf(row.GetSValue(period), row.GetNDSRate()); }

} // namespace

void registerPlanRevenueRows() { registerRows(planRevenueClasses); }

// Services

Fixed TPlanMainServiceItem::GetNDSRate() const { return generalVatRate(*this, TaxRow::VatOnSales); }

void TPlanMainServiceItem::sumUp(PeriodRange periods)
{
    static constexpr SumColumn vat[] = {{EcoCode::Vat}};
    TServiceGainItem::sumUp(periods);
    sumChildren(*this, periods, vat);
}

void TPlanServiceItem::Init()
{
    WithPartnersAndVat::Init();
    if (!sumsRows())
        SetEcoFlags({EcoFlag::CommonUnit}, true);
}

void TPlanServiceItem::evaluate(PeriodRange periods)
{
    if (sumsRows()) {
        DeleteProblems({0, lastPeriod()}); // of the time when it was a single service
        return WithPartnersAndVat::evaluate(periods);
    }
    const TPartnerLinksObject &sales = customers();
    DeleteProblems(periods);
    for (int period : PeriodRange{std::max(periods.from, 1), periods.to}) {
        const Fixed sum = sales.GetData(period, EcoCode::Sum), quantity = sales.GetData(period, EcoCode::Quantity);
        SetSValue(period, sum);
        SetNValue(period, quantity);
        SetCValue(period, sales.only() ? sales.GetData(period, EcoCode::Price) : sum / quantity);
        store(period, ServiceVatColumn, vatOnRevenue(*this, period));
        if (sales.bringsUnpriced(period))
            AddWarning(period, Problem::SoldWithoutPrice, PeriodText(*this, period), GetName());
    }
}

void TPlanServiceItem::SaveHeadToStream(TagWriter &writer) const
{
    WithPartnersAndVat::SaveHeadToStream(writer);
    saveVatRate(writer);
}

void TPlanServiceItem::LoadHeadFromStream(TagReader &reader)
{
    WithPartnersAndVat::LoadHeadFromStream(reader);
    loadVatRate(reader);
}

// Other revenue

Fixed TPlanSimpleGainItem::GetNDSRate() const { return generalVatRate(*this, TaxRow::VatOnSales, {}); }

Fixed TPlanSimpleGainItem::GetData(int period, int code) const
{
    return code == EcoCode::Vat ? vatOnRevenue(*this, period) : WithPartners::GetData(period, code);
}

// The row takes its sum from its customer, so that is where a new sum has to go.
void TPlanSimpleGainItem::SetData(int period, int code, Fixed amount)
{
    if (code == EcoCode::Sum)
        WithPartners::SetData(period, OnlyPartnerCode::SoldSum, amount);
    WithPartners::SetData(period, code, amount);
}

void TPlanSimpleGainItem::evaluate(PeriodRange periods)
{
    if (sumsRows())
        return WithPartners::evaluate(periods);
    for (int period : PeriodRange{std::max(periods.from, 1), periods.to})
        SetSValue(period, customers().GetData(period, EcoCode::Sum));
}
