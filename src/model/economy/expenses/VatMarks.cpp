#include "VatMarks.h"

#include "CostCode.h"

#include "model/economy/ChildSums.h"
#include "model/names/CostRows.h"
#include "model/names/EcoFlag.h"
#include "model/names/Groups.h"

void spreadVatMark(TVyrItem &cost, EcoSet added)
{
    const auto isNew = [&](int mark) { return added.has(mark) && !cost.HasEcoFlag(mark); };
    const bool outside = isNew(EcoFlag::OutsideVatBase);
    if (!outside && !isNew(EcoFlag::WhollyInVatBase))
        return;
    for (TVyrItem *branch : cost.branches())
        branch->SetEcoFlags({outside ? EcoFlag::OutsideVatBase : EcoFlag::WhollyInVatBase}, true);
    cost.SetEcoFlags({outside ? EcoFlag::WhollyInVatBase : EcoFlag::OutsideVatBase}, false);
}

Fixed vatBaseBelow(const TVyrItem &cost, int period)
{
    if (cost.HasEcoFlag(EcoFlag::OutsideVatBase))
        return {};
    return sumBelow(cost, [period](const TVyrItem &row) {
        return row.HasAnyEcoFlag({EcoFlag::Staff, EcoFlag::Tax}) ? Fixed() : row.GetData(period, CostCode::VatBase);
    });
}

// Depreciation and taxes bear no VAT, and a lease pays its own. The oldest files have no room for that mark either.
void markOldOverhead(TVyrItem &cost)
{
    constexpr int VatMarksAdded = 31; // format version
    constexpr ItemId withoutVat[] = {CostRow::Depreciation, CostRow::PropertyTax, CostRow::LandTax, CostRow::Leasing};
    const bool isOverhead = cost.GetGroupNo() == RowGroup::Overheads && cost.GetIdentNo() != 0;
    if (cost.variant()->GetIsFact() || !isOverhead)
        return;
    if (cost.id() == CostRow::Taxes.id()) // earlier builds marked it in old files, and saved it with its mark
        return cost.SetEcoFlags({EcoFlag::WhollyInVatBase}, false);
    if (!cost.isFromBefore(VatMarksAdded)
        || cost.HasAnyEcoFlag({EcoFlag::Staff, EcoFlag::Tax, EcoFlag::OutsideVatBase}))
        return;
    const bool bearsVat = std::ranges::count(withoutVat, cost.id()) == 0;
    cost.SetEcoFlags({bearsVat ? EcoFlag::WhollyInVatBase : EcoFlag::OutsideVatBase}, true);
}
