#include "VarExpensesItems.h"

#include "model/economy/ChildSums.h"

namespace {

Entry entryOfTotal(Entry entry) { return entry == Entry::Parent ? Entry::Whole : entry; }

} // namespace

bool isCodeByEntry(int code)
{
    using namespace EcoCode;
    return code == TVarExpenseItem::SpentOnProducts || code == SpentAsWhole || code == ReportedByNorms
        || code == ReportedAsWhole || code == SpentByNorms;
}

// By norms the sum is theirs; the head count is entered, and the average pay follows from the two.
void TVarExpenseItem::evaluate(PeriodRange periods)
{
    settleNorms();
    if (IsDeleted() || sumsRows() || !isByNorms(m_norms.entry()))
        return TExpensesItem::evaluate(periods);
    const bool hasPrice = !HasEcoFlag(EcoFlag::SumOnly);
    const std::vector<Fixed> use = m_norms.workOutUse(periods);
    for (int period : PeriodRange{std::max(periods.from, 1), periods.to}) {
        const Fixed sum = use[std::size_t(period)];
        SetSValue(period, sum);
        if (hasPrice)
            SetCValue(period, sum / value(period, EcoColumn::Quantity));
    }
}

Fixed TVarExpenseItem::GetData(int period, int code) const
{
    if (IsDeleted())
        return {};
    if (isCodeByEntry(code) && sumsRows())
        return sumBelow(*this, period, code);
    if (code == SpentOnProducts)
        return goesByNorms() ? GetSValue(period) : Fixed();
    return NormedExpense::GetData(period, code);
}

// Services have no stocks: what is spent is sold.
Fixed TVarExpenseItem::GetSRValue(int period) const
{
    return variant()->makesProducts() ? NormedExpense::GetSRValue(period) : GetSValue(period);
}

bool TVarExpenseItem::CanStoreValue(int period, int code) const
{
    const bool followsNorms = code == EcoCode::Sum || (code == EcoCode::Price && period > 0);
    return NormedExpense::CanStoreValue(period, code) && !(followsNorms && goesByNorms());
}

bool TVarExpenseItem::CanInsertChild() const
{
    constexpr int DeepestLevel = 4;
    return HasAnyEcoFlag({EcoFlag::Material, EcoFlag::Staff}) ? GetLevel() < DeepestLevel
                                                              : NormedExpense::CanInsertChild();
}

Role TVarExpenseItem::computedAfter(Role edited) const
{
    if (!goesByNorms())
        return activeFactor();
    return edited == Role::Price ? Role::Quantity : Role::Price;
}

void TSumVarExpenseItem::SetInTotal(Entry entry)
{
    entry = entryOfTotal(entry);
    if (entry == m_entry)
        return;
    for (TVyrItem *branch : branches())
        branch->SetInTotal(entry);
    m_entry = entry;
    reshaped();
    if (HasEcoFlag(EcoFlag::Staff) && variant())
        variant()->SetInTotal(int(entry));
    if (entry == Entry::Whole)
        CheckCostSharingMethod(GetIdentNo());
}

Fixed TSumVarExpenseItem::GetData(int period, int code) const
{
    if (IsDeleted())
        return {};
    return isCodeByEntry(code) ? sumBelow(*this, period, code) : TExpensesItem::GetData(period, code);
}

Fixed TSumVarExpenseItem::GetSRValue(int period) const
{
    return variant()->makesProducts() ? TExpensesItem::GetSRValue(period) : GetSValue(period);
}

void TSumVarExpenseItem::take(const StdRow &row)
{
    WithEntry::take(row);
    m_entry = entryOfTotal(m_entry);
}

void TSumVarExpenseItem::LoadHeadFromStream(TagReader &reader)
{
    TExpensesItem::LoadHeadFromStream(reader);
    m_entry = entryOfTotal(readEntry(reader));
}
