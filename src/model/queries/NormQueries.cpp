#include "ExpenseIn.h"

#include "model/economy/ShownValues.h"
#include "model/economy/revenue/GainItem.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/objects/VariantContext.h"

// What only the analysis asks a norm. No evaluation needs it, so it is worked out on request.

// A plan follows the resource through the product's stock in its cost price, so the product is asked.
double Norm::plannedValue(int period, int code) const
{
    const auto unitMoney = [&] {
        if (m_list->isOfSemiProduct()) // which is no expense
            return contentAt(period).money;
        const auto &sold = dynamic_cast<const TGainItem &>(product());
        return double(expenseIn(sold, ExpenseIn::OneUnit, resource(), period).value_or(Fixed()).toReal());
    };
    const bool makesSemiProduct = product().HasEcoFlag(EcoFlag::SemiProduct);
    switch (code) {
    case NormValue::StockUnitMoney: return unitMoney();
    case NormValue::StockUnitQuantity: return contentAt(period).quantity;
    case NormValue::SoldMoney: return unitMoney() * double(product().GetData(period, EcoCode::Quantity).toReal());
    case NormValue::FinalQuantity: return makesSemiProduct ? 0 : finishedQuantity(period);
    case NormValue::FinalMoney:
        if (!makesSemiProduct)
            return finishedMoney(period);
        return unitMoney() * double(product().GetData(period, ProductCode::SemiInOutput).toReal());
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
