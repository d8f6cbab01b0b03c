#include "NormList.h"

#include "model/economy/ShownValues.h"
#include "model/economy/revenue/ExpenseQuery.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/objects/VariantContext.h"

// What only the analysis asks a norm. No evaluation needs it, so it is worked out on request.

// A plan follows the resource through the product's stock in its cost price, so the product is asked.
double Norm::plannedValue(int period, int code) const
{
    const auto inProduct = [&](int question) {
        const std::optional<Param> answer = product().GetParam(question, int(resource().id().packed()), period);
        const Fixed *money = answer ? std::get_if<Fixed>(&*answer) : nullptr;
        return money ? double(money->toReal()) : 0;
    };
    const bool isOfSemiProduct = product().HasEcoFlag(EcoFlag::SemiProduct);
    switch (code) {
    case NormValue::StockUnitMoney: return inProduct(ExpenseQuery::InOneUnit);
    case NormValue::StockUnitQuantity: return contentAt(period).quantity;
    case NormValue::SoldMoney: return inProduct(ExpenseQuery::InSales);
    case NormValue::FinalQuantity: return isOfSemiProduct ? 0 : finishedQuantity(period);
    case NormValue::FinalMoney:
        if (!isOfSemiProduct)
            return finishedMoney(period);
        return inProduct(ExpenseQuery::InOneUnit) * double(product().GetData(period, ProductCode::SemiInOutput).toReal());
    default: return 0;
    }
}

Fixed Norm::GetShownValue(int period, int code) const
{
    long double sum = 0;
    for (int single : shownPeriods(resource(), period))
        sum += GetValue(single, code);
    return Fixed::fromReal(sum / resource().variant()->GetLookUpScaleValue()).value_or(Fixed());
}
