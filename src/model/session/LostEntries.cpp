#include "LostEntries.h"

#include "model/economy/resources/NormList.h"
#include "model/partners/PartnerItem.h"
#include "model/plan/taxes/PaymentItems.h"
#include "model/rows/CopyPeriods.h"
#include "model/variant/VariantLife.h"

namespace {

// A blank stock is no entry: it counts as what the movements leave. Nor are the usual terms of payment, nor a blank
// percentage of a debt. Rows that the program works out, such as a farm's receipts and their tax, count only where
// something was typed.
bool haveSameValues(const TVyrItem &row, const TVyrItem &other, int period)
{
    const bool hasTerms = dynamic_cast<const TPartnerItem *>(&row);
    const bool isWorkedOut = row.HasEcoFlag(EcoFlag::Computed) || dynamic_cast<const TPaymentItem *>(&row);
    const auto isEntry = [&](const ValueColumn &column) {
        if (hasTerms && !column.real)
            return row.isTyped(period, column.column);
        if (isWorkedOut && !row.isTyped(period, column.column) && !other.isTyped(period, column.column))
            return false;
        const bool mayBeBlank = hasTerms || isStock(column);
        return column.entered && row.CanStoreValue(period, column.code)
            && !(mayBeBlank && row.GetData(period, column.code) == Fixed());
    };
    return std::ranges::all_of(row.rowClass().columns, [&](const ValueColumn &column) {
        return !isEntry(column) || row.GetData(period, column.code) == other.GetData(period, column.code);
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

using RowFilter = std::function<bool(const TVyrItem &)>;

bool haveSameEntries(const TProject &variant, const TProject &other, int period, const RowFilter &counts)
{
    return std::ranges::all_of(variant.families(), [&](const TFamily *family) {
        const TFamily &same = *other.family(family->GetFamilyNo());
        return std::ranges::all_of(family->rows(), [&](const TVyrItem *row) {
            return !counts(*row) || haveSameEntries(*row, same.FindItem(row->id()), period);
        });
    });
}

std::vector<int> cutPeriods(const TDateManager &periods, const ProjectCreateStruct &others)
{
    std::vector<int> cut;
    for (int period : PeriodRange{1, periods.lastIndex()}) {
        if (periods.GetDate(period) < others.FromTime || periods.GetDate(period) > others.ToTime)
            cut.push_back(period);
    }
    return cut;
}

ProjectCreateStruct withOtherTaxRegime(ProjectCreateStruct wishes)
{
    OptionLetters letters = lettersOf(wishes.FlagLetters).flip(std::uint8_t(Option::AgriculturalTax));
    wishes.FlagLetters = textOf(letters.reset(std::uint8_t(Option::AutomaticWriteOff)));
    return wishes;
}

} // namespace

std::vector<int> periodsLostWith(const ProjectCreateStruct &others, TProject &variant, const QString &templateName)
{
    const auto change = [&](const TProject &from, const ProjectCreateStruct &wishes) {
        return createVariant({.templateName = templateName, .changed = &from}, wishes, variant.owner());
    };
    std::vector<int> kept = cutPeriods(variant.periods(), others);
    const std::vector<int> cut = kept;
    const auto dropLost = [&](const TProject &filled, const ProjectCreateStruct &own, const RowFilter &counts) {
        ProjectCreateStruct changed = own;
        changed.FromTime = others.FromTime;
        changed.ToTime = others.ToTime;
        const Owned<TProject> again = change(*change(filled, changed), own);
        std::erase_if(kept, [&](int period) {
            const bool opensTheSame =
                period > 1 || haveSameEntries(filled, *again, 0, counts); // the first period shows it
            return !opensTheSame || !haveSameEntries(filled, *again, period, counts);
        });
    };

    ProjectCreateStruct own;
    variant.AskParam(own);
    if (!kept.empty())
        dropLost(variant, own, [](const TVyrItem &) { return true; });
    if (!kept.empty() && !variant.GetIsFact() && variant.GetEntType() == Activity::Agriculture) {
        // The rows of the other tax regime wait unseen. A copy that has it shows what is entered there.
        const ProjectCreateStruct other = withOtherTaxRegime(own);
        dropLost(*change(variant, other), other,
            [&](const TVyrItem &row) { return !variant.family(row.GetFamily()->GetFamilyNo())->FindItem(row.id()); });
    }
    std::vector<int> lost;
    std::ranges::set_difference(cut, kept, std::back_inserter(lost));
    return lost;
}
