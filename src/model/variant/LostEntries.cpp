#include "LostEntries.h"

#include "VariantLife.h"

#include "model/economy/resources/NormList.h"

namespace {

// One period of a variant, compared with the same one of another.
class SamePeriod {
public:
    SamePeriod(const TProject &variant, const TProject &other, int period) :
        m_variant(variant), m_other(other), m_period(period)
    {
    }

    bool hasSameEntries() const
    {
        return std::ranges::all_of(m_variant.families(), [this](const TFamily *family) {
            const TFamily &same = *m_other.family(family->GetFamilyNo());
            return std::ranges::all_of(family->rows(), [&](const TVyrItem *row) {
                const TVyrItem *there = row->IsDeleted() ? row : same.FindItem(row->id());
                return there == row || (there && hasSameValues(*row, *there) && hasSameNorms(*row, *there));
            });
        });
    }

private:
    bool hasSameValues(const TVyrItem &row, const TVyrItem &there) const
    {
        return std::ranges::all_of(row.rowClass().columns, [&](const ValueColumn &column) {
            return !column.entered || !row.CanStoreValue(m_period, column.code)
                || row.GetData(m_period, column.code) == there.GetData(m_period, column.code);
        });
    }

    // Of a product: how much it uses of each resource.
    bool hasSameNorms(const TVyrItem &row, const TVyrItem &there) const
    {
        const auto *product = dynamic_cast<const NormTarget *>(&row), *same = dynamic_cast<const NormTarget *>(&there);
        return !product
            || (areSame(product->norms(), same->norms())
                && areSame(product->semiProductNorms(), same->semiProductNorms()));
    }
    bool areSame(std::span<Norm *const> norms, std::span<Norm *const> others) const
    {
        return std::ranges::all_of(norms, [&](const Norm *norm) {
            const auto found = std::ranges::find_if(
                others, [norm](const Norm *other) { return other->resource().id() == norm->resource().id(); });
            return found != others.end() && norm->norm[m_period] == (*found)->norm[m_period]
                && norm->consumed[m_period] == (*found)->consumed[m_period];
        });
    }

    const TProject &m_variant, &m_other;
    const int m_period;
};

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
    std::erase_if(cut, [&](int period) { return SamePeriod(variant, *again, period).hasSameEntries(); });
    return cut;
}
