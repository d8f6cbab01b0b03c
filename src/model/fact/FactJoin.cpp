#include "FactJoin.h"

#include "base/UnitsGuide.h"
#include "model/economy/RowEdits.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/NormList.h"
#include "model/rows/CopyPeriods.h"

namespace {

std::vector<SamePeriod> joinedPeriods(const TVyrItem &source, const TVyrItem &target, std::span<const QDate> dates)
{
    std::vector<SamePeriod> periods = samePeriods(source, target);
    std::erase_if(periods, [&](const SamePeriod &same) {
        return same.target == 0 || std::ranges::count(dates, target.variant()->periods().GetDate(same.target)) == 0;
    });
    return periods;
}

// How many of the target's units one of the source's is; 1 where none is known.
double unitFactor(const TVyrItem &source, const TVyrItem &target)
{
    const int from = source.GetUnitCode(), to = target.GetUnitCode();
    const double factor = from > 0 && to > 0 && from != to ? unitsGuide().GetConversionFactor(from, to) : 0;
    return factor > 0 ? factor : 1;
}

// With each period comes the stock that it begins with.
void joinValues(const TVyrItem &source, TVyrItem &target, std::span<const QDate> dates)
{
    target.SetDeleted(false);
    if (target.GetCode().isEmpty())
        target.SetCode(source.GetCode());
    if (target.GetUnitCode() < 0 && source.HasEcoFlag(EcoFlag::PassesUnitOn))
        target.SetUnitCode(source.GetUnitCode());
    const double factor = unitFactor(source, target);
    const std::vector<SamePeriod> periods = joinedPeriods(source, target, dates);
    for (const ValueColumn &column : target.rowClass().columns) {
        const ValueColumn *known = source.columnOf(column.code);
        if (!known || !column.stored)
            continue;
        const double times = column.role == Role::Quantity ? factor : column.role == Role::Price ? 1 / factor : 1;
        const bool isStock = column.firstPeriod == 0 && column.role != Role::Price;
        for (const auto [from, to] : periods) {
            target.store(to, column.column, source.value(from, known->column).times(times));
            if (isStock && from > 0)
                target.store(to - 1, column.column, source.value(from - 1, known->column).times(times));
        }
    }
}

// What stands below a deleted row counts nowhere either.
bool countsInTotals(const TVyrItem &row)
{
    return !row.IsDeleted() && (!row.parent() || countsInTotals(*row.parent()));
}

// A group whose rows all have their places needs none of its own.
bool isCovered(const TVyrItem &row, std::span<const TTwoItemStruct> map)
{
    return SearchInList(map, row.id())
        || (!row.branches().empty()
            && std::ranges::all_of(row.branches(), [map](const TVyrItem *below) { return isCovered(*below, map); }));
}

TVyrItem *parentInTarget(const TVyrItem &row, TFamily &target, std::span<const TTwoItemStruct> map)
{
    const TVyrItem *above = row.parent();
    if (!above)
        return nullptr;
    if (const std::optional<ItemId> mapped = SearchInList(map, above->id()))
        return target.FindItem(*mapped);
    return above->IsStandard() ? target.FindItem(above->id()) : parentInTarget(*above, target, map);
}

TVyrItem *makeLike(const TVyrItem &row, TFamily &target, std::span<const TTwoItemStruct> map)
{
    TVyrItem *above = parentInTarget(row, target, map);
    if (!above)
        return nullptr;
    above->SetDeleted(false);
    ItemParams params;
    row.AskParam(params);
    params.id = target.NextIdentNo(row.GetGroupNo());
    params.order.reset();
    TVyrItem &made = insertRow(*above, QString::fromLatin1(row.className()), params);
    const auto hasOtherUnit = [&made](const TVyrItem *sibling) { return sibling->GetUnitCode() != made.GetUnitCode(); };
    if (std::ranges::any_of(above->branches(), hasOtherUnit))
        above->SetEcoFlags({EcoFlag::CommonUnit}, false);
    return &made;
}

// The code under which a norm answers in the measure of another list.
int codeInMeasureOf(const NormList &target, const NormList &source)
{
    if (target.entry() == source.entry() && target.inMoney() == source.inMoney())
        return NormValue::Entered;
    if (target.entry() == Entry::Volume)
        return target.inMoney() ? NormValue::FinishedMoney : NormValue::FinishedQuantity;
    return target.inMoney() ? NormValue::UnitMoney : NormValue::UnitQuantity;
}

void joinNormList(
    const NormList &source, NormList &target, std::span<const QDate> dates, std::span<const TTwoItemStruct> products)
{
    const int code = codeInMeasureOf(target, source);
    const double measure = target.inMoney() ? 1 : unitFactor(source.resource(), target.resource());
    const std::vector<SamePeriod> periods = joinedPeriods(source.resource(), target.resource(), dates);
    for (const auto &norm : source) {
        const std::optional<ItemId> joined = SearchInList(products, norm->product().id());
        if (!joined)
            continue;
        TVyrItem &product = requireRow(target.resource(), joined->in(Family::FactRevenue));
        const double factor = target.entry() == Entry::Unit ? measure / unitFactor(norm->product(), product) : measure;
        Norm &copy = target.ensure(product);
        for (const auto [from, to] : periods)
            copy.SetValue(to, NormValue::Entered, norm->GetValue(from, code) * factor);
    }
}

NormList *normsInUse(TVyrItem *row)
{
    auto *expense = dynamic_cast<TExpensesItem *>(row);
    return expense && expense->goesByNorms() ? expense->MasterList() : nullptr;
}

} // namespace

std::vector<TTwoItemStruct> joinRows(
    const TFamily &source, TFamily &target, const JoinRecord &what, JoinAs (*ruleOf)(const TVyrItem &))
{
    source.requireSameClass(target);
    std::vector<TTwoItemStruct> map = what.rows, joined;
    for (const TVyrItem *row : source.displayOrder()) {
        const JoinAs rule = countsInTotals(*row) ? ruleOf(*row) : JoinAs::Nothing;
        const bool isGroup = !row->branches().empty();
        if (rule == JoinAs::Nothing || (rule == JoinAs::MappedRow && isGroup && isCovered(*row, map)))
            continue;
        const std::optional<ItemId> known = rule == JoinAs::SameRow ? row->id() : SearchInList(map, row->id());
        TVyrItem *same = known ? target.FindItem(*known) : makeLike(*row, target, map);
        if (!same)
            continue;
        if (isGroup && !known)
            map.push_back({row->id(), same->id()});
        joinValues(*row, *same, what.dates);
        joined.push_back({row->id(), same->id()});
    }
    return joined;
}

void joinNorms(const TFamily &source, TFamily &target, std::span<const QDate> dates,
    std::span<const TTwoItemStruct> costs, std::span<const TTwoItemStruct> products)
{
    for (const TTwoItemStruct &cost : costs) {
        const NormList *from = normsInUse(source.FindItem(cost.source));
        if (NormList *to = normsInUse(target.FindItem(cost.destination)); from && to)
            joinNormList(*from, *to, dates, products);
    }
}
