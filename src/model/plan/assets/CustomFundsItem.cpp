#include "CustomFundsItem.h"

#include "Depreciation.h"

#include "base/text/ItemFlags.h"
#include "model/economy/ChildSums.h"
#include "model/families/Family.h"
#include "model/names/AssetRows.h"
#include "model/names/CostRows.h"
#include "model/names/Options.h"
#include "model/rows/ItemSums.h"

namespace {

constexpr int LongestLife = 999 * 12 + 11; // months; what its dialog can take
constexpr int AssetUseAdded = 14, UsefulLifeAdded = 27; // format versions

// The family holds no other rows.
TCustomFundsItem &asFunds(TVyrItem *row) { return static_cast<TCustomFundsItem &>(*row); }

} // namespace

// TCustomFundsItem

void TCustomFundsItem::SetUsageFlags(std::uint32_t use)
{
    if (std::exchange(m_use, use) != use)
        reshaped();
}

void TCustomFundsItem::SetUsefulLife(int months)
{
    if (std::exchange(m_life, months) != months)
        reshaped();
}

bool TCustomFundsItem::IsStandard() const
{
    return HasEcoFlag(EcoFlag::Total) || (HasEcoFlag(EcoFlag::Section) && !HasEcoFlag(AssetFlag::Tangible));
}

void TCustomFundsItem::addTo(ColumnSum &sum, int code) const { sum.add(*this, columnOf(code)->column); }

Fixed TCustomFundsItem::GetData(int period, int code) const
{
    if (code == AssetCode::Residual)
        return GetData(period, AssetCode::Cost) - GetData(period, AssetCode::Wear);
    return TDescItem::GetData(period, code);
}

Kind TCustomFundsItem::GetValueKind(int code) const
{
    return code == AssetCode::Rate || code == AssetCode::WriteOffPercent ? Kind::Percent : Kind::Money;
}

void TCustomFundsItem::Init()
{
    if (std::exchange(m_isNew, false) && startsWithAutoWriteOff())
        SetEcoFlags({AssetFlag::AutoWriteOff}, true);
}

// New assets follow the legal schedule unless the user says otherwise; those of the start do as their group does.
bool TCustomFundsItem::startsWithAutoWriteOff() const
{
    const VariantContext &plan = *variant();
    if (!plan.GetOptionE() || (plan.GetInUse() && !plan.GetIsCreateNewProject()))
        return false;
    if (GetGroupNo() != AssetOrigin::Existing)
        return true;
    if (isLand())
        return false;
    return plan.GetInUse() ? plan.writesOffAutomatically() : parent() && parent()->HasEcoFlag(AssetFlag::AutoWriteOff);
}

bool TCustomFundsItem::startsWriteOffAnew(const TCustomFundsItem &copy) const
{
    const VariantContext &here = *variant(), &there = *copy.variant();
    return here.GetOptionE() != there.GetOptionE() || here.writesOffAutomatically() != there.writesOffAutomatically();
}

void TCustomFundsItem::CloneTo(TVyrItem &target) const
{
    TDescItem::CloneTo(target);
    TCustomFundsItem &copy = asFunds(&target);
    copy.takeCharacteristics(*this);
    if (!startsWriteOffAnew(copy))
        return;
    copy.SetEcoFlags({AssetFlag::AutoWriteOff}, false);
    copy.m_isNew = true;
}

void TCustomFundsItem::takeCharacteristics(const TCustomFundsItem &source)
{
    m_use = source.m_use;
    m_life = source.m_life;
    m_isNew = false;
}

void TCustomFundsItem::LoadHeadFromStream(TagReader &reader)
{
    TDescItem::LoadHeadFromStream(reader);
    if (!isFromBefore(AssetUseAdded))
        m_use = LettersToItemFlags(reader.ReadString());
    if (!isFromBefore(UsefulLifeAdded))
        m_life = std::clamp(reader.ReadInteger(), 0, LongestLife);
}

void TCustomFundsItem::SaveHeadToStream(TagWriter &writer) const
{
    TDescItem::SaveHeadToStream(writer);
    writer.WriteString(ItemFlagsToLetters(m_use));
    writer.WriteInteger(m_life);
}

// TSubTotalFundsItem

std::uint32_t TSubTotalFundsItem::usesBelow() const
{
    std::uint32_t uses = 0;
    for (TVyrItem *row : branches())
        uses |= asFunds(row).UsageFlags();
    return uses;
}

bool TSubTotalFundsItem::holds(AssetOrigin::Group origin) const
{
    return std::ranges::any_of(branches(), [origin](const TVyrItem *row) { return row->GetGroupNo() == origin; });
}

void TSubTotalFundsItem::setAutoWriteOff(bool on)
{
    TCustomFundsItem::setAutoWriteOff(on);
    for (TVyrItem *row : branches()) {
        if (row->GetGroupNo() == AssetOrigin::Existing && !asFunds(row).isLand())
            asFunds(row).setAutoWriteOff(on);
    }
}

// One group of tangible assets always stays.
bool TSubTotalFundsItem::CanDelete() const
{
    if (!parent() || !branches().empty() || HasAnyEcoFlag({EcoFlag::Total, EcoFlag::Permanent}))
        return false;
    const auto isTangible = [](const TVyrItem *row) { return row->HasEcoFlag(AssetFlag::Tangible); };
    return !isTangible(this) || std::ranges::count_if(parent()->branches(), isTangible) > 1;
}

Fixed TSubTotalFundsItem::sumBelow(int period, int code) const
{
    Fixed sum;
    for (const TVyrItem *row : branches()) {
        if (!isInvestmentCode(code) || row->GetGroupNo() != AssetOrigin::Existing)
            sum += row->GetData(period, code);
    }
    return sum;
}

Fixed TSubTotalFundsItem::GetData(int period, int code) const
{
    const bool isWorkedOut = code == AssetCode::WriteOffBase || code == AssetCode::VatWriteOff
        || code == AssetCode::Restored || code == AssetCode::DeductedInterest;
    return isWorkedOut || isInvestmentCode(code) ? sumBelow(period, code) : TCustomFundsItem::GetData(period, code);
}

void TSubTotalFundsItem::evaluate(PeriodRange periods)
{
    for (TVyrItem *row : branches())
        row->evaluate(periods);
    for (int code : {AssetCode::Cost, AssetCode::Wear, AssetCode::Depreciation, AssetCode::SaleProceeds,
             AssetCode::SoldCost, AssetCode::SoldWear, AssetCode::SaleResult, AssetCode::WriteOff}) {
        const ValueColumn &column = *columnOf(code);
        ColumnSum sum({column.firstPeriod, lastPeriod()});
        for (TVyrItem *row : branches())
            asFunds(row).addTo(sum, code);
        sum.storeIn(*this, column.column);
    }
    for (int period = 1; period <= lastPeriod(); ++period)
        store(period, Rate, asPercent(value(period, Depreciation), value(period, Cost)));
}

// TTotalFundsItem

TVyrItem *TTotalFundsItem::costRow() const { return variant()->findRow(CostRow::Depreciation); }

QString TTotalFundsItem::GetName() const { return costRow() ? costRow()->GetName() : QString(); }

// Depreciation, cost and rate are the sum, quantity and price of that row.
Fixed TTotalFundsItem::GetData(int period, int code) const
{
    const bool isLinked = code == AssetCode::Depreciation || code == AssetCode::Cost || code == AssetCode::Rate;
    return isLinked && costRow() ? costRow()->GetData(period, code) : TCustomFundsItem::GetData(period, code);
}

void TTotalFundsItem::evaluate(PeriodRange periods)
{
    TVyrItem *const costs = costRow();
    if (!costs)
        return;
    const TVyrItem &assets = requireRow(*this, AssetRow::Total);
    for (int period : periods)
        costs->SetData(period, EcoCode::Sum, assets.GetData(period, AssetCode::Depreciation));
}
