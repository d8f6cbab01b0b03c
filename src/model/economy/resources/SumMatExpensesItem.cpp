#include "SumMatExpensesItem.h"

#include "model/economy/ChildSums.h"
#include "model/economy/expenses/VarExpensesItems.h"

std::vector<TExpensesItem *> TCustomSumMatExpensesItem::followers() const
{
    std::vector<TExpensesItem *> rows;
    for (TVyrItem *branch : branches()) {
        if (auto *row = dynamic_cast<TExpensesItem *>(branch); row && !row->HasEcoFlag(EcoFlag::OwnEntry))
            rows.push_back(row);
    }
    return rows;
}

void TCustomSumMatExpensesItem::SetInTotal(Entry entry)
{
    if (entry == m_entry)
        return;
    if (entry != Entry::Parent && m_entry != Entry::Parent) {
        for (TExpensesItem *row : followers())
            row->SetInTotal(entry);
    }
    m_entry = entry;
    reshaped();
    if (entry == Entry::Whole)
        CheckCostSharingMethod(GetIdentNo());
}

void TCustomSumMatExpensesItem::SetNormsInMoney(bool inMoney)
{
    if (std::exchange(m_inMoney, inMoney) == inMoney)
        return;
    for (TExpensesItem *row : followers())
        row->SetNormsInMoney(inMoney);
    reshaped();
}

bool TCustomSumMatExpensesItem::UsesNorms() const
{
    return std::ranges::any_of(branches(), [](const TVyrItem *row) { return !row->IsDeleted() && row->goesByNorms(); });
}

Fixed TCustomSumMatExpensesItem::GetData(int period, int code) const
{
    if (IsDeleted())
        return {};
    return isCodeByEntry(code) ? sumBelow(*this, period, code) : TCustomMatExpensesItem::GetData(period, code);
}

void TCustomSumMatExpensesItem::SaveHeadToStream(TagWriter &writer) const
{
    WithEntry::SaveHeadToStream(writer);
    writer.WriteBoolean(m_inMoney);
}

void TCustomSumMatExpensesItem::LoadHeadFromStream(TagReader &reader)
{
    constexpr int EntryAdded = 9, MeasureAdded = 19;
    TCustomMatExpensesItem::LoadHeadFromStream(reader);
    m_entry = isFromBefore(EntryAdded) ? Entry(variant()->GetInTotal()) : readEntry(reader);
    if (!isFromBefore(MeasureAdded))
        m_inMoney = reader.ReadBoolean();
}
