#include "Queries.h"

#include "model/economy/ChildSums.h"
#include "model/economy/expenses/SharedCosts.h"
#include "model/economy/resources/MatExpensesItems.h"
#include "model/fact/FactCostFamilies.h"
#include "model/fact/FactCostItems.h"
#include "model/fact/FactGainFamily.h"
#include "model/fact/FactProfitFamilies.h"
#include "model/fact/OldFactFiles.h"
#include "model/names/RevenueRows.h"
#include "model/names/Views.h"

using namespace Qt::StringLiterals;

namespace {

bool isWindowOfMaterials(int viewKind)
{
    constexpr int FactAnalysis = 86, PlanAnalysis = 111; // windows of the analysis programs
    return viewKind == View::Materials || viewKind == View::FactMaterials || viewKind == FactAnalysis
        || viewKind == PlanAnalysis;
}

// What the value of a code is called in a kind of window; empty for a code without a caption.
QString captionOfCode(const TVyrItem &material, int code, int viewKind)
{
    using namespace Material;
    if (isWindowOfMaterials(viewKind) && code >= OnlySupplierSum && code <= OnlySupplierPrice)
        code -= OnlySupplierSum - BoughtSum;
    const bool isFact = material.variant()->GetIsFact();
    const bool isInput = viewKind == View::Materials || viewKind == View::FactMaterials;
    switch (code) {
    case EcoCode::Sum:
    case EcoCode::Spent:
    case UsedSum: return u"Списано на производство"_s;
    case UsedPrice: return u"Списано на производство, Цена"_s;
    case EcoCode::Quantity:
    case UsedQuantity: return isFact ? u"Израсходовано на производство"_s : u"Отпущено в производство"_s;
    case BoughtSum: return isInput ? u"Приобретено"_s : u"Затраты на приобретение"_s;
    case BoughtQuantity: return isInput ? u"Приобретено на производственные нужды"_s : u"Приобретено"_s;
    case BoughtPrice: return u"Приобретено, Цена"_s;
    case SoldAtCost: return isFact ? u"Реализовано по балансовой стоимости"_s : u"Реализовано"_s;
    case SoldQuantity: return u"Реализовано на сторону"_s;
    case SoldPrice: return u"Реализовано, Цена"_s;
    case SoldWithTaxes: return u"Реализовано по балансовой стоимости"_s;
    case StockSum:
    case StockQuantity:
    case ShownStockQuantity:
    case ShownStockSum: return u"Остаток на конец периода"_s;
    case ShownOpeningQuantity:
    case ShownOpeningSum: return u"Остаток на начало периода"_s;
    case ReceivedSum:
    case ReceivedQuantity: return u"Поступило из собств. производства"_s;
    case ReceivedPrice: return u"Поступило из собств. производства, Цена"_s;
    default: return {};
    }
}

// Whether the user has added a leaf at or below that row. Staff counts only for those who ask about it.
bool hasUserLeaf(const TVyrItem &row)
{
    if (!hasRowsBelow(row))
        return !row.IsStandard();
    return std::ranges::any_of(row.rowsBelow(), [&row](const TVyrItem *part) {
        return (row.HasEcoFlag(EcoFlag::Staff) || !part->HasEcoFlag(EcoFlag::Staff)) && hasUserLeaf(*part);
    });
}

// Its fraction of all costs of the period.
double shareOfCosts(const TEcoItem &cost, int period)
{
    const VariantContext &variant = *cost.variant();
    const bool trades = variant.GetEntType() == Activity::Trade; // the goods themselves don't count
    const TVyrItem *total =
        isCostRow(cost) ? variant.findRow(trades ? TotalRow::TradeCosts : TotalRow::Costs) : nullptr;
    return total ? fractionOf(double(cost.GetSValue(period).toReal()), total->GetData(period, EcoCode::Sum)) : 1;
}

bool holdsInput(const TEcoItem &row)
{
    return row.IsStandard() && !row.HasAnyEcoFlag({EcoFlag::Vat, EcoFlag::Depreciation, EcoFlag::Derived})
        && !isOldVariableCost(row.id());
}

} // namespace

std::optional<Param> TCustomMatExpensesItem::GetParam(int question, int code, int viewKind) const
{
    if (question == RowQuery::CodeCaption)
        return captionOfCode(*this, code, viewKind);
    if (question != RowQuery::Name || !isWindowOfMaterials(viewKind))
        return TExpensesItem::GetParam(question, code, viewKind);
    const QString caption = captionOfCode(*this, code, viewKind);
    return caption.isEmpty() ? GetName() : u"%1 (%2)"_s.arg(GetName(), caption.toLower());
}

std::optional<Param> TEcoItem::GetParam(int question, int period, int code) const
{
    switch (question) {
    case FactCostQuery::ShareOfCosts: return shareOfCosts(*this, period);
    case EcoQuery::HoldsInput: return -int(holdsInput(*this));
    default: return TCustomEcoItem::GetParam(question, period, code);
    }
}

std::optional<Param> TFactCostToCostItem::GetParam(int question, int period, int code) const
{
    return question == FactCostQuery::Coefficient ? GetPeriodValue(period) : TEcoItem::GetParam(question, period, code);
}

std::optional<Param> TFactExpensesFamily::GetParam(int question, int group, int ident) const
{
    const TVyrItem *row = question == Query::HasUserEconomicRows ? FindItem(ItemId::of(group, ident)) : nullptr;
    return row ? std::optional<Param>(int(hasUserLeaf(*row))) : std::nullopt;
}

std::optional<Param> TFactEcoFamily::GetParam(int question, int code, int period) const
{
    const CostView view = code == EcoCode::ReportedSum ? CostView::Reported : CostView::Spent;
    switch (question) {
    case FactCostQuery::Coefficient: return costCoefficient(period);
    case FactCostQuery::CostsByNorms: return costPool(*variant(), period, view).byNorms();
    default: return TFactExpensesFamily::GetParam(question, code, period);
    }
}

std::optional<Param> TFactGainFamily::GetParam(int question, int index, int period) const
{
    const TFamily *costs = question == FactCostQuery::Coefficient ? variant()->family(Family::FactCosts) : nullptr;
    return costs ? costs->GetParam(question, index, period) : TTreeFamily::GetParam(question, index, period);
}

std::optional<Param> TUseProfitFamily::GetParam(int question, int group, int ident) const
{
    const TVyrItem *row = question == Query::HasUserEconomicRows ? FindItem(ItemId::of(group, ident)) : nullptr;
    return row ? std::optional<Param>(int(hasRowsBelow(*row) && hasUserLeaf(*row))) : std::nullopt;
}
