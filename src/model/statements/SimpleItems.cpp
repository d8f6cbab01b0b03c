#include "SimpleItems.h"

#include "model/names/EcoFlag.h"
#include "model/rows/HeaderItem.h"

namespace {

constexpr std::uint32_t Subtracted = EcoSet{EcoFlag::Subtracted}.word(),
                        AddsAll = EcoSet{EcoFlag::AddsDeductions}.word();

constexpr ValueColumn oneValue[] = {{.code = 0, .column = 0, .money = Money::Variant, .firstPeriod = 0}};
constexpr ValueColumn two[] = {{.code = 0, .column = 0, .firstPeriod = 0, .stored = false},
    {.code = 1, .column = 1, .firstPeriod = 0, .stored = false}};

constexpr RowClass classes[] = {
    {"TSimpleItem", makeRow<TSimpleItem>, oneValue}, {"TOneDataItem", makeRow<TOneDataItem>, oneValue},
    {"TStorageItem", makeRow<TStorageItem>, two}, {"TAnlStorageItem", makeRow<TStorageItem>, two},
    {"TGlobalItem", makeRow<TGlobalItem>, {}}, // what simple rows are made from
};

void evaluateTotal(TVyrItem &row, PeriodRange periods)
{
    if (row.HasChildren() && !row.HasEcoFlag(EcoFlag::OwnValue))
        OneTotalEvaluate(row, periods);
}

} // namespace

void OneTotalEvaluate(TVyrItem &total, PeriodRange periods)
{
    const bool subtracts = (total.Flags() & AddsAll) == 0;
    for (TVyrItem *branch : total.branches()) {
        auto &part = *branch;
        if (!part.IsDeleted())
            part.evaluate(periods);
    }
    std::vector<TVyrItem *> parts = total.rowsBelow(); // those that it borrows are worked out by their own totals
    std::erase_if(parts, [](const TVyrItem *part) { return part->IsDeleted(); });
    for (int period : periods) {
        Fixed sum;
        for (const TVyrItem *part : parts) {
            const Fixed value = part->GetData(period, 0);
            sum = subtracts && (part->Flags() & Subtracted) ? sum - value : sum + value;
        }
        total.SetData(period, 0, sum);
    }
}

void TSimpleItem::evaluate(PeriodRange periods) { evaluateTotal(*this, periods); }
void TOneDataItem::evaluate(PeriodRange periods) { evaluateTotal(*this, periods); }

void registerSimpleItems() { registerRows(classes); }
