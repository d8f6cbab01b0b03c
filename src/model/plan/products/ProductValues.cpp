#include "PlanProductItem.h"
#include "ProductGroups.h"

#include "model/economy/ChildSums.h"
#include "model/economy/PeriodText.h"
#include "model/partners/CustomerRows.h"
#include "model/plan/costs/CostDetails.h"
#include "model/problems/ProblemTable.h"
#include "model/rows/ItemSums.h"

// The values of a planned product: which it keeps, which are entered, and how the others follow.

namespace {

constexpr Fixed AllInProgress = Fixed::whole(100);

namespace PlanColumn {
enum : int {
    ToMaterials = 7,
    Vat,
    Excise,
    ExportDuty,
    WipPercent,
    InProgress,
    UsedAsSemi,
    Lost,
    Spare,
    SemiCost,
    SemiInOutput,
    SemiInProgress,
    Unused
};
}

constexpr auto planProductColumns = withColumns(productColumns,
    {
        productQuantity(ProductCode::ToMaterials, PlanColumn::ToMaterials, 1, true),
        productMoney(EcoCode::Vat, PlanColumn::Vat),
        productMoney(ProductCode::Excise, PlanColumn::Excise),
        productMoney(ProductCode::ExportDuty, PlanColumn::ExportDuty),
        {.code = ProductCode::WipPercent, .column = PlanColumn::WipPercent, .kind = Kind::Percent},
        productMoney(ProductCode::InProgress, PlanColumn::InProgress, 0),
        productQuantity(ProductCode::UsedAsSemi, PlanColumn::UsedAsSemi),
        productQuantity(ProductCode::Lost, PlanColumn::Lost, 1, true),
        productMoney(ProductCode::Spare, PlanColumn::Spare),
        productMoney(ProductCode::SemiCost, PlanColumn::SemiCost, 0),
        productQuantity(ProductCode::SemiInOutput, PlanColumn::SemiInOutput),
        productQuantity(ProductCode::SemiInProgress, PlanColumn::SemiInProgress, 0),
        unusedColumn(PlanColumn::Unused),
    });

// Which of sum, quantity and price a code stands for; none for other codes.
std::optional<int> salesCodeOf(int code)
{
    switch (code) {
    case EcoCode::Sum:
    case ProductCode::CustomersSum:
    case ProductCode::OnlyCustomerSum: return EcoCode::Sum;
    case EcoCode::Quantity:
    case ProductCode::OnlyCustomerQuantity: return EcoCode::Quantity;
    case EcoCode::Price:
    case ProductCode::CustomersPrice:
    case ProductCode::OnlyCustomerPrice: return EcoCode::Price;
    default: return std::nullopt;
    }
}

} // namespace

const RowClass TPlanProductItem::Class{ClassName, makeRow<TPlanProductItem>, planProductColumns, [](int version) {
                                           return version < 25 ? 13 : version < 30 ? 16 : 20;
                                       }};

// Evaluation

void TPlanProductItem::evaluate(PeriodRange periods)
{
    if (!isGroup()) {
        takeSales({std::max(periods.from, 1), periods.to});
        if (periods.from == 0)
            checkOpeningStock();
    }
    TProductItem::evaluate(periods);
}

// What several customers pay on average. Where they buy no more than comes back, the price of the first still values
// the output.
Fixed TPlanProductItem::priceOfSeveral(int period) const
{
    const Fixed sum = GetSValue(period), quantity = GetNValue(period);
    if (quantity <= Fixed() && m_customers.Count() > 0)
        return m_customers.firstPrice(period);
    return sum / quantity;
}

void TPlanProductItem::takeSales(PeriodRange periods)
{
    m_customers.passColumn(periods, EcoColumn::Sum, EcoColumn::Sum);
    m_customers.passColumn(periods, EcoColumn::Quantity, EcoColumn::Quantity);
    if (m_customers.only())
        m_customers.passColumn(periods, EcoColumn::Price, EcoColumn::Price);
    else
        storeEach(periods, EcoColumn::Price, [this](int p) { return priceOfSeveral(p); });

    std::vector<Turnover> turnovers(std::size_t(periods.to + 1));
    for (const TCustomerItem *customer : m_customers.rows())
        customer->addTurnovers(turnovers, periods);
    storeEach(periods, PlanColumn::Vat, [&turnovers](int period) { return turnovers[std::size_t(period)].vat; });

    const bool isExported = std::ranges::any_of(m_customers.rows(), &TCustomerItem::isForeign);
    m_customers.passValue(periods, ProductCode::ExportDuty, PlanColumn::ExportDuty, isExported);
    m_customers.passValue(periods, ProductCode::Excise, PlanColumn::Excise, GetExcisable());
}

void TPlanProductItem::sumUp(PeriodRange periods) { sumProducts(*this, periods); }

Fixed TPlanProductItem::leftTheStock(int period) const
{
    const Fixed sold = value(period, EcoColumn::Quantity);
    if (m_use == ProductUse::None)
        return sold;
    return sold + value(period, IsSemiProduct() ? PlanColumn::UsedAsSemi : PlanColumn::ToMaterials);
}

// Proceeds alone bear the cost of all that was made, while it stays in stock. Plans without any quantities may do so.
void TPlanProductItem::checkSoldQuantities(PeriodRange periods)
{
    for (int period : periods) {
        const bool isCounted = GetPNValue(period) > Fixed() || GetQValue(period - 1) > Fixed();
        const bool isSoldAlone =
            GetNValue(period) == Fixed() && GetSValue(period) > Fixed() && !m_customers.evensOut(period);
        if (isCounted && isSoldAlone)
            AddError(period, Problem::ProductProceedsWithoutQuantity, PeriodText(*this, period), GetName());
        if (m_customers.bringsUnpriced(period))
            AddWarning(period, Problem::SoldWithoutPrice, PeriodText(*this, period), GetName());
    }
}

// Without output either nothing is in progress or everything stays; with output something must leave.
void TPlanProductItem::checkMovements(PeriodRange periods)
{
    TProductItem::checkMovements(periods);
    checkSoldQuantities(periods);
    for (int period : periods) {
        if (GetPNValue(period) < Fixed())
            AddError(period, Problem::OutputNegative, PeriodText(*this, period), QString(u'"' + GetName() + u'"'));
    }
    if (!hasWipByPercent())
        return;
    for (int period : periods) {
        const Fixed percent = value(period, PlanColumn::WipPercent), made = GetPNValue(period);
        if (made == Fixed() ? percent != Fixed() && percent < AllInProgress
                            : made > Fixed() && percent >= AllInProgress)
            AddError(period, Problem::WipPercentAgainstOutput, GetName(), PeriodText(*this, period));
    }
}

Fixed TPlanProductItem::openingStockValue() const
{
    return value(0, IsSemiProduct() ? int(PlanColumn::SemiCost) : int(ProductColumn::StockValue));
}

void TPlanProductItem::checkOpeningStock()
{
    DeleteProblems({0, 0});
    if (GetQValue(0) > Fixed() && openingStockValue() == Fixed())
        AddWarning(0, Problem::StockQuantityWithoutValue, GetName());
    else if (GetQValue(0) == Fixed() && openingStockValue() > Fixed())
        AddWarning(0, Problem::StockValueWithoutQuantity, GetName());
}

// The cost price

std::span<ProductValue> TPlanProductItem::renewCostValues()
{
    m_costs.clear();
    m_costValues.resize(std::size_t(lastPeriod()) + 1);
    return m_costValues;
}

void TPlanProductItem::storeCostValues()
{
    const auto storeAmount = [this](int column, double ProductValue::*amount, bool applies = true) {
        if (!applies)
            return storeZeros({1, lastPeriod()}, column);
        storeEach({1, lastPeriod()}, column,
            [amount, found = costValues()](int period) { return roundedMoney(found[std::size_t(period)].*amount); });
    };
    storeAmount(ProductColumn::OutputCost, &ProductValue::output);
    storeAmount(ProductColumn::StockValue, &ProductValue::stock);
    storeAmount(PlanColumn::InProgress, &ProductValue::inProgress, HasWIP());
    storeAmount(PlanColumn::SemiCost, &ProductValue::unit, IsSemiProduct());
}

const ProductCost &TPlanProductItem::cost(int period) const
{
    static constexpr ProductCost none;
    if (m_costs.empty() && !m_costValues.empty())
        workOutProductCosts(*variant()->family(Family::Costs));
    return std::size_t(period) < m_costs.size() ? m_costs[std::size_t(period)] : none;
}

std::span<ProductCost> TPlanProductItem::costsToFill()
{
    m_costs.resize(std::size_t(lastPeriod()) + 1);
    return m_costs;
}

double TPlanProductItem::GetRSValue(int period) const
{
    const double sold = realOf(GetNValue(period));
    if (isGroup())
        return sold != 0 ? realOf(sumBelow(*this, period, ProductCode::CostOfSales)) / sold : 0;
    if (period == 0)
        return cost(0).unit;
    return sold != 0 ? std::max(cost(period).unit, 0.0) + cost(period).selling / sold : 0;
}

Fixed TPlanProductItem::costPriceValue(int period, int code) const
{
    using namespace ProductCode;
    const ProductCost &own = cost(period);
    const double sold = realOf(GetNValue(period));
    const double unitOverheads = sold != 0 ? (own.salesOverheads + own.selling) / sold : 0;
    const bool isUsed = IsSemiProduct() && GetData(period, UsedAsSemi) > Fixed();
    const auto ofSemiProduct = [isUsed](double unitCost) { return isUsed ? roundedMoney(unitCost) : Fixed(); };
    const auto base = [&](double amount) { return isGroup() ? sumBelow(*this, period, code) : roundedMoney(amount); };
    switch (code) {
    case UnitCostWithoutOverheads:
        return isGroup() ? sumBelow(*this, period, SoldWithoutOverheads) / std::max(GetNValue(period), Fixed())
                         : roundedMoney(GetRSValue(period) - unitOverheads);
    case IndirectShare: return roundedMoney(own.share);
    case ProductCode::DirectCosts: return roundedMoney(own.direct);
    case IndirectCosts: return roundedMoney(own.indirect);
    case UnitDirectCosts: return roundedMoney(own.unitDirect.total);
    case UnitOverheads: return roundedMoney(unitOverheads);
    case PassedShare: return roundedMoney(own.passedShare);
    case UnitCost: return roundedMoney(std::max(own.unit, 0.0));
    case SemiUnitDirectCosts: return ofSemiProduct(own.unitDirect.total);
    case SemiUnitMaterials: return ofSemiProduct(own.unitDirect.materials);
    case SemiUnitWages: return ofSemiProduct(own.unitDirect.wages);
    case SemiUnitContributions: return ofSemiProduct(own.unitDirect.contributions);
    case DirectCostsBase: return base(own.base.total);
    case MaterialsBase: return base(own.base.materials);
    case WagesBase: return base(own.base.wages);
    default: return TProductItem::GetData(period, code);
    }
}

// Values by code

Fixed TPlanProductItem::semiProductValue(int period, int code) const
{
    if (isGroup())
        return sumBelow(*this, period, code);
    if (!IsSemiProduct())
        return {};
    if (code == ProductCode::SemiStockValue)
        return period == 0 ? openingStockValue() : GetQSValue(period);
    return GetData(period, code == ProductCode::SemiOutputCost ? ProductCode::OutputCost : ProductCode::SoldAtUnitCost);
}

Fixed TPlanProductItem::GetData(int period, int code) const
{
    using namespace ProductCode;
    switch (code) {
    case ToMaterials:
        return isGroup() || m_use == ProductUse::Material ? valueOrZero(period, PlanColumn::ToMaterials) : Fixed();
    case InProgress: return isGroup() || HasWIP() ? valueOrZero(period, PlanColumn::InProgress) : Fixed();
    case WipPercent: return hasWipByPercent() ? valueOrZero(period, PlanColumn::WipPercent) : Fixed();
    case UsedInProduction: return GetData(period, ToMaterials) + GetData(period, UsedAsSemi);
    case ShownUsed: return GetYearSum(*this, UsedInProduction, period);
    case EcoCode::Spent: return roundedMoney(cost(period).direct + cost(period).indirect);
    case SemiUsedCost: return GetData(period, SemiCost) * GetData(period, UsedAsSemi);
    case SemiStockValue:
    case SemiOutputCost:
    case SemiSoldAtUnitCost: return semiProductValue(period, code);
    }
    if (code >= BaseShare && code <= WagesBase)
        return costPriceValue(period, code);
    return TProductItem::GetData(period, salesCodeOf(code).value_or(code));
}

// Sales are entered for the only customer; a product that has none yet keeps them for the one that it will get.
void TPlanProductItem::SetData(int period, int code, Fixed value)
{
    const std::optional<int> sales = salesCodeOf(code);
    if (sales && m_customers.Count() > 0)
        m_customers.writeThrough(period, *sales, value);
    else if (code == ProductCode::WipPercent)
        TProductItem::SetData(period, code, std::clamp(value, Fixed(), AllInProgress));
    else
        TProductItem::SetData(period, sales.value_or(code), value);
}

Kind TPlanProductItem::GetValueKind(int code) const
{
    const bool isUse = code == ProductCode::UsedInProduction || code == ProductCode::ShownUsed;
    return TProductItem::GetValueKind(isUse ? int(ProductCode::ToMaterials) : salesCodeOf(code).value_or(code));
}

bool TPlanProductItem::CanStoreValue(int period, int code) const
{
    if (isGroup() || period < 0 || period > lastPeriod())
        return false;
    if (const std::optional<int> sales = salesCodeOf(code))
        return period > 0 && m_customers.canWriteThrough(*sales);
    switch (code) {
    case ProductCode::StockValue: return period == 0 && !IsSemiProduct();
    case ProductCode::SemiCost: return period == 0 && IsSemiProduct();
    case ProductCode::InProgress: return period == 0 && HasWIP();
    case ProductCode::ToMaterials: return period > 0 && m_use == ProductUse::Material;
    case ProductCode::WipPercent: return period > 0 && hasWipByPercent();
    default: return TProductItem::CanStoreValue(period, code);
    }
}
