#include "FinLocalBaseFamily.h"

#include <algorithm>

TFinLocalBaseItem *TFinLocalBaseFamily::row(int ident) const
{
    return static_cast<TFinLocalBaseItem *>(TByGlbFamily::FindItem(ItemId::of(m_section.group, ident)));
}

// The rows that users add belong to their variants alone, though their templates are shared.
bool TFinLocalBaseFamily::wants(const TVyrItem &master) const
{
    return master.GetGroupNo() == m_section.group && !static_cast<const TFinGlobalInpItem &>(master).isUserRow();
}

void TFinLocalBaseFamily::Evaluate(int from, int to)
{
    if (to < from)
        return;
    if (!std::exchange(m_bound, true) || from == 0) // rows may have come, moved or gone
        m_calculator.rebuild(rows());
    m_calculator.evaluate(*variant(), {from, to});
    check({from, to});
}

bool TFinLocalBaseFamily::isEmpty(int period, int column) const
{
    const auto all = rows();
    return std::none_of(all.begin(), all.end(), [&](const TVyrItem *row) {
        const auto &total = static_cast<const TFinLocalBaseItem &>(*row);
        return !total.master().GetFormula(total.edition(period)).isEmpty() && row->GetData(period, column) != Fixed();
    });
}
