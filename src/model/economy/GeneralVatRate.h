#pragma once

#include "EcoCode.h"

#include "model/names/TaxRows.h"
#include "model/objects/VariantContext.h"
#include "model/rows/VyrItem.h"

inline constexpr Fixed UsualVatRate = Fixed::whole(18); // per cent

// Per cent: the rate of one of a plan's rows of VAT, which holds for all its periods.
inline Fixed generalVatRate(const TVyrItem &asker, RowKey vat, Fixed withoutThatRow = UsualVatRate)
{
    const TVyrItem *row = asker.variant()->GetDestroying() ? nullptr : asker.variant()->findRow(vat);
    return row ? row->GetData(1, EcoCode::RateFraction) * Fixed::whole(100) : withoutThatRow;
}
