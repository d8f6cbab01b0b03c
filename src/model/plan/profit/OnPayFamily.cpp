#include "OnPayFamily.h"

#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/ProfitRows.h"
#include "model/names/RevenueRows.h"
#include "model/statements/MasteredItem.h"

void TOnPayFamily::Parse()
{
    const UpdateLock lock(*this);
    Clear();
    for (RowKey key : {RevenueRow::Total, CostRow::Total, ProfitRow::BeforeTax}) {
        if (TVyrItem *master = variant()->findRow(key))
            dynamic_cast<TMasteredItem &>(CreateObjectByClassName(QStringLiteral("TSimpleItem")))
                .SetMasterItem(*master);
    }
    constexpr ItemId GrossRevenue = {RowGroup::Revenue, 1};
    ensureRow({.className = "TStorageItem", .id = GrossRevenue});
}
