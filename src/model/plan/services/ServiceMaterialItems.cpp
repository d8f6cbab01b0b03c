#include "ServiceMaterialItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/GeneralVatRate.h"
#include "model/economy/PeriodText.h"
#include "model/economy/Stock.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/problems/ProblemTable.h"

namespace {

constexpr int MaterialVatFraction = 94; // value code: the rate of VAT, 0.18 for 18 %
constexpr Fixed LeastStock = Fixed::fromRaw(-90); // less than a kopeck is a rest of rounding

namespace ServiceMaterialColumn {
enum Column : int { Used, Bought, Stock };
}

constexpr auto boughtInColumn(int column)
{
    return withColumns(oneValueColumns,
        {sumColumn(Material::BoughtSum, column), sumColumn(Material::SuppliersSum, column),
            sumColumn(OnlyPartnerCode::BoughtSum, column)});
}

constexpr auto serviceMaterialColumns = withExpenseTable(withColumns(
    boughtInColumn(ServiceMaterialColumn::Bought), {sumColumn(Material::StockSum, ServiceMaterialColumn::Stock, 0)}));
constexpr auto simpleMaterialColumns = boughtInColumn(EcoColumn::Sum);

int storedMaterialColumns(int) { return ServiceMaterialColumn::Stock + 1; }

constexpr RowClass serviceMaterialClasses[] = {
    {TServiceMatExpenseItem::TotalClassName, makeRow<TSumServiceMatExpenseItem>, serviceMaterialColumns,
        storedMaterialColumns},
    {TServiceMatExpenseItem::ClassName, makeRow<TServiceMatExpenseItem>, serviceMaterialColumns, storedMaterialColumns},
    {TPlanMatExpenseItem::ClassName, makeRow<TPlanMatExpenseItem>, simpleMaterialColumns},
    {"TPlanMatExpenseItem", makeRow<TPlanMatExpenseItem>, simpleMaterialColumns},
};

} // namespace

void registerServiceMaterialRows() { registerRows(serviceMaterialClasses); }

// ServiceMaterial

template<class Base> Fixed ServiceMaterial<Base>::GetNDSRate() const
{
    return generalVatRate(*this, TaxRow::VatOnResources);
}

template<class Base> Fixed ServiceMaterial<Base>::GetData(int period, int code) const
{
    return code == MaterialVatFraction ? GetNDSRate() / Fixed::whole(100) : Base::GetData(period, code);
}

template<class Base> Fixed ServiceMaterial<Base>::GetIntervalValue(int code, int from, int to) const
{
    return code == Material::StockSum ? GetData(to, code) : Base::GetIntervalValue(code, from, to);
}

template<class Base> void ServiceMaterial<Base>::AskParam(ItemParams &params) const
{
    Base::AskParam(params);
    params.vatRate = GetNDSRate();
}

template<class Base> void ServiceMaterial<Base>::sumUp(PeriodRange periods)
{
    static constexpr SumColumn movements[] = {{EcoCode::Sum}, {Material::BoughtSum}, {Material::StockSum}};
    sumChildren(*this, periods, movements);
}

template class ServiceMaterial<TSumVarExpenseItem>;
template class ServiceMaterial<TVarExpenseItem>;

// TServiceMatExpenseItem

bool TServiceMatExpenseItem::isEnteredHere(int period, int code) const
{
    return code == EcoCode::Sum ? !goesByNorms() : code == Material::StockSum && period == 0;
}

void TServiceMatExpenseItem::evaluate(PeriodRange periods)
{
    WithPartnersAndVat::evaluate(periods);
    DeleteProblems(periods);
    if (!sumsRows())
        carryMaterial({std::max(periods.from, 1), periods.to});
}

// A shortage that the plan starts with is reported in its first period.
void TServiceMatExpenseItem::carryMaterial(PeriodRange periods)
{
    using namespace ServiceMaterialColumn;
    for (int period : periods) {
        const Fixed before = value(period - 1, Stock), bought = suppliers().GetData(period, Material::BoughtSum);
        const Fixed stock = before + bought - value(period, Used);
        store(period, Bought, bought);
        store(period, Stock, stock);
        if (shortageGrows(period == 1 ? Fixed() : before, stock, LeastStock))
            AddError(
                period, Problem::MaterialStockNegative, GetName(), PeriodText(*this, period, MonthCase::Nominative));
    }
}

void TServiceMatExpenseItem::SaveHeadToStream(TagWriter &writer) const
{
    WithPartnersAndVat::SaveHeadToStream(writer);
    saveVatRate(writer);
}

void TServiceMatExpenseItem::LoadHeadFromStream(TagReader &reader)
{
    WithPartnersAndVat::LoadHeadFromStream(reader);
    loadVatRate(reader);
}

// TPlanMatExpenseItem

Fixed TPlanMatExpenseItem::GetNDSRate() const { return generalVatRate(*this, TaxRow::VatOnResources, {}); }

Fixed TPlanMatExpenseItem::GetData(int period, int code) const
{
    return code == MaterialVatFraction ? GetNDSRate() / Fixed::whole(100) : WithPartners::GetData(period, code);
}

// The row takes its sum from its supplier, so that is where a new sum has to go.
void TPlanMatExpenseItem::SetData(int period, int code, Fixed amount)
{
    if (code == EcoCode::Sum || code == Material::BoughtSum)
        WithPartners::SetData(period, OnlyPartnerCode::BoughtSum, amount);
    WithPartners::SetData(period, code, amount);
}

void TPlanMatExpenseItem::evaluate(PeriodRange periods)
{
    if (sumsRows())
        return WithPartners::evaluate(periods);
    for (int period : PeriodRange{std::max(periods.from, 1), periods.to})
        SetSValue(period, suppliers().GetData(period, Material::BoughtSum));
}
