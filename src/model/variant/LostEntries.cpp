#include "LostEntries.h"

#include "VariantLife.h"

#include "model/economy/resources/NormList.h"

namespace {

bool haveSameValues(const TVyrItem &row, const TVyrItem &other, int period)
{
    return std::ranges::all_of(row.rowClass().columns, [&](const ValueColumn &column) {
        return !column.entered || !row.CanStoreValue(period, column.code)
            || row.GetData(period, column.code) == other.GetData(period, column.code);
    });
}

bool areSame(std::span<Norm *const> norms, std::span<Norm *const> others, int period)
{
    return std::ranges::all_of(norms, [&](const Norm *norm) {
        const auto found = std::ranges::find_if(
            others, [norm](const Norm *other) { return other->resource().id() == norm->resource().id(); });
        return found != others.end() && norm->norm[period] == (*found)->norm[period]
            && norm->consumed[period] == (*found)->consumed[period];
    });
}

// Of two products: how much they use of each resource.
bool haveSameNorms(const TVyrItem &row, const TVyrItem &other, int period)
{
    const auto *product = dynamic_cast<const NormTarget *>(&row), *same = dynamic_cast<const NormTarget *>(&other);
    return !product
        || (areSame(product->norms(), same->norms(), period)
            && areSame(product->semiProductNorms(), same->semiProductNorms(), period));
}

// With the rows that they own.
bool haveSameEntries(const TVyrItem &row, const TVyrItem *other, int period)
{
    if (row.IsDeleted())
        return true;
    if (!other || !haveSameValues(row, *other, period) || !haveSameNorms(row, *other, period))
        return false;
    return std::ranges::all_of(row.children(), [&](const auto &child) {
        const auto &owned = static_cast<const TVyrItem &>(*child);
        const auto same = std::ranges::find_if(other->children(),
            [&](const auto &candidate) { return static_cast<const TVyrItem &>(*candidate).id() == owned.id(); });
        return haveSameEntries(
            owned, same == other->children().end() ? nullptr : static_cast<const TVyrItem *>(same->get()), period);
    });
}

// Rows that only the other tax regime has count too: they will show again.
bool haveSameEntries(const TProject &variant, const TProject &other, int period)
{
    return std::ranges::all_of(variant.families(), [&](const TFamily *family) {
        const TFamily &same = *other.family(family->GetFamilyNo());
        return std::ranges::all_of(family->keptRows(),
            [&](const TVyrItem *row) { return haveSameEntries(*row, same.findKept(row->id()), period); });
    });
}

} // namespace

std::vector<int> periodsLostWith(const ProjectCreateStruct &others, TProject &variant, const QString &templateName)
{
    ProjectCreateStruct own;
    variant.AskParam(own);
    ProjectCreateStruct changed = own;
    changed.FromTime = others.FromTime;
    changed.ToTime = others.ToTime;
    const auto change = [&](const TProject &from, const ProjectCreateStruct &wishes) {
        return createVariant({.templateName = templateName, .changed = &from}, wishes, variant.owner());
    };

    std::vector<int> cut;
    const TDateManager &periods = variant.periods();
    for (int period : PeriodRange{1, periods.lastIndex()}) {
        if (periods.GetDate(period) < changed.FromTime || periods.GetDate(period) > changed.ToTime)
            cut.push_back(period);
    }
    if (cut.empty())
        return cut;
    const Owned<TProject> again = change(*change(variant, changed), own);
    std::erase_if(cut, [&](int period) {
        const bool opensTheSame = period > 1 || haveSameEntries(variant, *again, 0); // the first period shows it
        return opensTheSame && haveSameEntries(variant, *again, period);
    });
    return cut;
}
