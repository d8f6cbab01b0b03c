#include "CashFamilies.h"

#include "model/economy/RowSeries.h"
#include "model/names/ProfitRows.h"

void TPlanUseProfitFamily::Evaluate(int from, int to)
{
    const PeriodRange periods = {std::max(from, 1), to};
    TByGlbFamily::Evaluate(periods.from, periods.to);
    SeriesSum(*this).plus(ProfitRow::Net).storeIn(FindItem(ProfitUseRow::NetProfit), periods);
    SeriesSum(*this)
        .plus(ProfitUseRow::ToFunds)
        .plus(ProfitUseRow::PaidOut)
        .storeIn(FindItem(ProfitUseRow::Total), periods);
}
