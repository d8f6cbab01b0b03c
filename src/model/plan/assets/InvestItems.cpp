#include "InvestItems.h"

#include "NewFundsItem.h"
#include "OPFSupplierItem.h"

#include "model/economy/ChildSums.h"
#include "model/names/TaxRows.h"
#include "model/problems/ProblemTable.h"
#include "model/rows/ItemSums.h"

using namespace Qt::StringLiterals;

namespace {

constexpr ValueColumn investColumn(int code, int column, int firstPeriod = 1)
{
    return {.code = code, .column = column, .money = Money::Variant, .firstPeriod = firstPeriod, .entered = false};
}

constexpr auto investColumns = std::to_array<ValueColumn>({
    investColumn(InvestCode::Commissioned, TInvestItem::Commissioned),
    investColumn(InvestCode::Unfinished, TInvestItem::Unfinished, 0),
    investColumn(InvestCode::Acquisition, TInvestItem::Acquisition),
    investColumn(InvestCode::OtherCosts, TInvestItem::OtherCosts),
    investColumn(InvestCode::AcquisitionEntry, TInvestItem::Acquisition),
    investColumn(InvestCode::OtherCostsEntry, TInvestItem::OtherCosts),
    investColumn(InvestCode::CustomsDuty, TInvestItem::CustomsDuty),
    investColumn(InvestCode::CustomsFees, TInvestItem::CustomsFees),
    investColumn(InvestCode::ImportVat, TInvestItem::ImportVat),
});

constexpr auto investTotalColumns = withColumns(investColumns,
    {
        {.code = InvestCode::VatBase, .column = TSumInvestItem::VatBase, .entered = false, .stored = false},
        {.code = InvestCode::CommissionedVat,
            .column = TSumInvestItem::CommissionedVat,
            .entered = false,
            .stored = false},
        {.code = InvestCode::Domestic, .column = TSumInvestItem::Domestic, .entered = false, .stored = false},
    });

int storedInvestColumns(int version) { return version < 4 ? 5 : 8; }

constexpr RowClass investClasses[] = {
    {TOldInvestItem::ClassName, makeRow<TOldInvestItem>, {}},
    {TNewInvestItem::ClassName, makeRow<TNewInvestItem>, investColumns, storedInvestColumns},
    {TSumInvestItem::ClassName, makeRow<TSumInvestItem>, investTotalColumns, storedInvestColumns},
};

// The code of a supplier to which an entry on its investment goes.
std::optional<int> supplierCodeOf(int code)
{
    switch (code) {
    case InvestCode::AcquisitionEntry: return InvestCode::Acquisition;
    case InvestCode::OtherCostsEntry: return InvestCode::OtherCosts;
    default: return std::nullopt;
    }
}

template<class Counts> ColumnSum sumOfInvestments(const TVyrItem &total, int code, Counts counts)
{
    ColumnSum sum({1, total.lastPeriod()});
    for (const TVyrItem *row : total.branches()) {
        if (counts(*row))
            static_cast<const TCustomInvestItem *>(row)->addTo(sum, code); // suppliers stand outside the tree
    }
    return sum;
}

bool isMadeInPlan(const TVyrItem &investment) { return investment.GetGroupNo() != AssetOrigin::Unfinished; }
bool bearsVat(const TVyrItem &investment) { return !investment.HasEcoFlag(AssetFlag::Land); }

} // namespace

void registerInvestItems() { registerRows(investClasses); }

// TCustomInvestItem

void TCustomInvestItem::Init()
{
    if (!dynamic_cast<TNewFundsItem *>(m_asset.find(*this, Family::FixedAssets)))
        throw EReadError();
}

bool TCustomInvestItem::SetCommissionPeriod(int period)
{
    if (period < 0 || period > lastPeriod())
        period = 0;
    if (period == m_period)
        return true;
    if (!whyNotCommissionedIn(period).isEmpty())
        return false;
    const int before = std::exchange(m_period, period);
    m_isWaiting = !canBeReadyIn(period);
    reshaped();
    if (m_asset && HasEcoFlag(AssetFlag::Tangible))
        static_cast<TNewFundsItem *>(m_asset.get())->moveRates(before, period);
    return true;
}

void TCustomInvestItem::evaluate(PeriodRange) { m_isWaiting = !canBeReadyIn(m_period); }

void TCustomInvestItem::addTo(ColumnSum &sum, int code) const { sum.addData(*this, code); }

// A date that the other variant doesn't have is dropped, unless that one only ends before it.
void TCustomInvestItem::CloneTo(TVyrItem &target) const
{
    TDescItem::CloneTo(target);
    const std::optional<int> period = target.variant()->periods().IndexOfDate(variant()->periods().GetDate(m_period));
    static_cast<TCustomInvestItem &>(target).m_period = m_period > 0 ? std::max(period.value_or(0), 0) : 0;
}

void TCustomInvestItem::loadPeriod(TagReader &reader)
{
    const int period = reader.ReadInteger();
    m_period = period > 0 && period <= TDateManager::MostPeriods ? period : 0;
}

void TCustomInvestItem::savePeriod(TagWriter &writer) const { writer.WriteInteger(m_period); }

// TOldInvestItem

Fixed TOldInvestItem::GetData(int period, int code) const
{
    const int commissioned = GetCommissionPeriod();
    const bool inOperation = commissioned > 0 && period >= commissioned;
    switch (code) {
    case InvestCode::Unfinished: return inOperation ? Fixed() : m_startValue;
    case InvestCode::Commissioned: return inOperation && period == commissioned ? m_startValue : Fixed();
    case InvestCode::Accumulated: return inOperation ? m_startValue : Fixed();
    default: return {};
    }
}

void TOldInvestItem::SetData(int period, int code, Fixed value)
{
    if (!CanStoreValue(period, code) || value == m_startValue)
        return;
    m_startValue = value;
    evaluate({});
    reshaped();
}

void TOldInvestItem::CloneTo(TVyrItem &target) const
{
    TCustomInvestItem::CloneTo(target);
    static_cast<TOldInvestItem &>(target).m_startValue = m_startValue;
}

// Files have room for two parts of the amount.
void TOldInvestItem::LoadHeadFromStream(TagReader &reader)
{
    TCustomInvestItem::LoadHeadFromStream(reader);
    Fixed parts[2];
    reader.readRaw(parts, sizeof parts);
    m_startValue = parts[0] + parts[1];
    loadPeriod(reader);
}

void TOldInvestItem::SaveHeadToStream(TagWriter &writer) const
{
    TCustomInvestItem::SaveHeadToStream(writer);
    const Fixed parts[2] = {m_startValue, {}};
    writer.writeRaw(parts, sizeof parts);
    savePeriod(writer);
}

// TInvestItem

Fixed TInvestItem::GetData(int period, int code) const
{
    if (period < 0 || period > lastPeriod() || IsDeleted())
        return {};
    switch (code) {
    case InvestCode::Invested:
    case InvestCode::Costs: return invested(period);
    case InvestCode::Customs: return value(period, CustomsDuty) + value(period, CustomsFees);
    case InvestCode::ShownCosts: return GetYearWeightedSum(*this, InvestCode::Costs, period);
    case InvestCode::Accumulated: {
        const bool unfinished =
            HasEcoFlag(AssetFlag::Tangible) && (GetCommissionPeriod() == 0 || period < GetCommissionPeriod());
        return unfinished ? Fixed() : GetSum(InvestCode::Costs, 1, period);
    }
    default: return TCustomInvestItem::GetData(period, code);
    }
}

// TNewInvestItem

void TNewInvestItem::Init()
{
    TInvestItem::Init();
    m_vat.point(variant()->findRow(TaxRow::VatOnAssets));
    m_suppliers.ensureRows();
    if (const auto stored = std::exchange(m_oldSupplier, std::nullopt))
        OldAssetFiles::applySupplier(*stored, m_suppliers.ensureDefault());
}

Fixed TNewInvestItem::GetNDSRate() const { return m_vat ? m_vat->GetData(1, EcoCode::RateFraction) : Fixed(); }

bool TNewInvestItem::takesCostsIn(int period) const
{
    return period >= 1 && period <= (GetCommissionPeriod() > 0 ? GetCommissionPeriod() : lastPeriod());
}

void TNewInvestItem::costsChanged()
{
    const int before = GetCommissionPeriod();
    TInvestItem::evaluate({});
    if (GetCommissionPeriod() != before)
        reshaped();
}

// These two ask the suppliers: the row's own values follow only at the end of the command.
bool TNewInvestItem::hasCostsAfter(int period) const
{
    for (int later = period + 1; later <= lastPeriod(); ++later) {
        if (m_suppliers.GetData(later, InvestCode::Invested) > Fixed()
            || m_suppliers.GetData(later, InvestCode::Customs) > Fixed())
            return true;
    }
    return false;
}

bool TNewInvestItem::canBeReadyIn(int period) const
{
    if (period == 0 || !HasEcoFlag(AssetFlag::Tangible))
        return true;
    Fixed sum;
    for (int earlier = 1; earlier <= period; ++earlier)
        sum += m_suppliers.GetData(earlier, InvestCode::Invested);
    return sum != Fixed() && !hasCostsAfter(period);
}

QString TNewInvestItem::whyNotCommissionedIn(int period) const
{
    if (period == 0 || !HasEcoFlag(AssetFlag::Tangible) || !hasCostsAfter(period))
        return {};
    return u"Ввод в действие объекта не может осуществляться до окончания инвестирования"_s;
}

std::vector<InvestmentCosts> TNewInvestItem::costs() const
{
    std::vector<InvestmentCosts> all(std::size_t(lastPeriod() + 1));
    for (int period = 1; period <= lastPeriod(); ++period)
        all[std::size_t(period)] = {invested(period), value(period, CustomsDuty), value(period, CustomsFees)};
    return all;
}

void TNewInvestItem::takeSuppliersCosts()
{
    const PeriodRange all{1, lastPeriod()};
    const bool isImported = std::ranges::any_of(m_suppliers.rows(), &TCustomerItem::isForeign);
    m_suppliers.passColumn(all, TOPFSupplierItem::PaidPrice, Acquisition);
    m_suppliers.passColumn(all, TOPFSupplierItem::PaidOtherCosts, OtherCosts);
    m_suppliers.passValue(all, InvestCode::CustomsDuty, CustomsDuty, isImported);
    m_suppliers.passValue(all, InvestCode::CustomsFees, CustomsFees, isImported);
    m_suppliers.passValue(all, InvestCode::ImportVat, ImportVat, isImported);
}

void TNewInvestItem::evaluate(PeriodRange periods)
{
    TInvestItem::evaluate(periods);
    takeSuppliersCosts();
    if (HasEcoFlag(AssetFlag::Tangible)) {
        const std::vector<Fixed> unfinished = unfinishedInvestments(costs(), GetCommissionPeriod());
        storeEach({1, lastPeriod()}, Unfinished, [&](int period) { return unfinished[std::size_t(period)]; });
        if (GetCommissionPeriod() == 0 && !periodAfterPlan()
            && GetSum(InvestCode::Acquisition, 1, lastPeriod()) > Fixed())
            AddWarning(lastPeriod(), Problem::NoCommissioningDate, QString(u'"' + GetName() + u'"'));
    }
    if (HasEcoFlag(AssetFlag::Land) && landPeriod() == 0 && !periodAfterPlan()
        && GetSum(InvestCode::Acquisition, 1, lastPeriod()) > Fixed())
        AddWarning(lastPeriod(), Problem::NoOwnershipDate, GetName());
    if (!HasEcoFlag(AssetFlag::Depreciable)) // the others wait for the interest
        CalcInvest({});
}

// Under the agricultural tax VAT is not deducted, so it is part of the cost. Land bears none.
Fixed TNewInvestItem::vatRateInCost() const
{
    return variant()->GetOptionE() && !HasEcoFlag(AssetFlag::Land) ? GetNDSRate() : Fixed();
}

// What it would cost if it were commissioned in the next period, with nothing more spent on it.
Fixed TNewInvestItem::costSoFar(int period, const ConstructionInterest &interest) const
{
    std::vector<InvestmentCosts> spent = costs();
    spent.resize(std::size_t(period + 1));
    spent.emplace_back();
    return initialCost(spent, period + 1, interest, vatRateInCost());
}

void TNewInvestItem::CalcInvest(const ConstructionInterest &interest)
{
    const Fixed vatInCost = vatRateInCost();
    const PeriodRange all{1, lastPeriod()};
    if (!HasEcoFlag(AssetFlag::Tangible)) {
        storeEach(all, Commissioned, [&](int period) { return invested(period) + invested(period) * vatInCost; });
        return;
    }
    const int commissioned = GetCommissionPeriod();
    const Fixed cost = commissioned > 0 ? initialCost(costs(), commissioned, interest, vatInCost) : Fixed();
    storeEach(all, Commissioned, [=](int period) { return period == commissioned ? cost : Fixed(); });
}

Fixed TNewInvestItem::costWithoutInterest() const
{
    return GetCommissionPeriod() > 0 ? initialCost(costs(), GetCommissionPeriod(), {}, vatRateInCost()) : Fixed();
}

Fixed TNewInvestItem::GetInputValue(int period) const
{
    if (!HasEcoFlag(AssetFlag::Tangible))
        return invested(period);
    return period == GetCommissionPeriod() ? vatBaseOf(costs(), period) : Fixed();
}

Fixed TNewInvestItem::commissionedDomestic(int period) const
{
    if (!HasEcoFlag(AssetFlag::Tangible))
        return GetData(period, InvestCode::Domestic);
    return period == GetCommissionPeriod() ? GetSum(InvestCode::Domestic, 1, period) : Fixed();
}

Fixed TNewInvestItem::GetData(int period, int code) const
{
    if (period < 1 || period > lastPeriod() || IsDeleted())
        return {};
    switch (code) {
    case InvestCode::OwnAcquisition: return value(period, Acquisition);
    case InvestCode::OwnOtherCosts: return value(period, OtherCosts);
    case InvestCode::VatBase: return GetInputValue(period);
    case InvestCode::CommissionedVat: return GetInputValue(period) * GetNDSRate();
    case InvestCode::Domestic: return m_suppliers.GetData(period, code);
    case InvestCode::DomesticVat: return commissionedDomestic(period) * GetNDSRate();
    default: return TInvestItem::GetData(period, code);
    }
}

void TNewInvestItem::addTo(ColumnSum &sum, int code) const
{
    if (IsDeleted())
        return;
    const bool isOfCommissioning = code == InvestCode::VatBase || code == InvestCode::CommissionedVat;
    if (const ValueColumn *column = columnOf(code)) {
        sum.add(*this, column->column);
    } else if (code == InvestCode::Domestic) {
        for (const TCustomerItem *supplier : m_suppliers.rows())
            static_cast<const TOPFSupplierItem *>(supplier)->addDomesticCosts(sum);
    } else if (isOfCommissioning && HasEcoFlag(AssetFlag::Tangible)) {
        sum.addIn(GetCommissionPeriod(), GetData(GetCommissionPeriod(), code));
    } else {
        sum.addData(*this, code);
    }
}

void TNewInvestItem::SetData(int period, int code, Fixed value)
{
    if (const std::optional<int> suppliersCode = supplierCodeOf(code))
        m_suppliers.writeThrough(period, *suppliersCode, value);
    else
        TInvestItem::SetData(period, code, value);
}

bool TNewInvestItem::CanStoreValue(int period, int code) const
{
    const std::optional<int> suppliersCode = supplierCodeOf(code);
    return suppliersCode && takesCostsIn(period) && m_suppliers.canWriteThrough(*suppliersCode);
}

// What is unfinished when a later plan starts becomes a row of its own.
void TNewInvestItem::CloneTo(TVyrItem &target) const
{
    TInvestItem::CloneTo(target);
    target.store(0, Unfinished, {});
}

void TNewInvestItem::LoadHeadFromStream(TagReader &reader)
{
    TInvestItem::LoadHeadFromStream(reader);
    loadPeriod(reader);
    m_oldSupplier = OldAssetFiles::readSupplier(*this, reader);
}

void TNewInvestItem::SaveHeadToStream(TagWriter &writer) const
{
    TInvestItem::SaveHeadToStream(writer);
    savePeriod(writer);
}

// TSumInvestItem

QString TSumInvestItem::GetName() const { return GetIdentNo() == 0 ? u"ИНВЕСТИЦИИ, всего"_s : TInvestItem::GetName(); }

ColumnSum TSumInvestItem::sumOfThoseWith(AssetFlag::Element flag, int code) const
{
    return sumOfInvestments(*this, code, [flag](const TVyrItem &row) { return row.HasEcoFlag(flag); });
}

Fixed TSumInvestItem::GetData(int period, int code) const
{
    if (code != InvestCode::DomesticVat)
        return TInvestItem::GetData(period, code);
    return sumBelow(*this, [=](const TVyrItem &row) { return bearsVat(row) ? row.GetData(period, code) : Fixed(); });
}

void TSumInvestItem::evaluate(PeriodRange periods)
{
    constexpr struct {
        int column, code;
        bool (*counts)(const TVyrItem &);
    } sums[] = {
        {Acquisition, InvestCode::Acquisition, isMadeInPlan},
        {OtherCosts, InvestCode::OtherCosts, isMadeInPlan},
        {Unfinished, InvestCode::Unfinished, isMadeInPlan},
        {CustomsDuty, InvestCode::Customs, isMadeInPlan},
        {ImportVat, InvestCode::ImportVat, isMadeInPlan},
        {VatBase, InvestCode::VatBase, bearsVat},
        {CommissionedVat, InvestCode::CommissionedVat, bearsVat},
        {Domestic, InvestCode::Domestic, bearsVat},
    };
    Fixed unfinishedAtStart;
    for (TVyrItem *row : branches()) {
        row->evaluate(periods);
        unfinishedAtStart += row->GetData(0, InvestCode::Unfinished);
    }
    store(0, Unfinished, unfinishedAtStart);
    for (const auto &sum : sums)
        sumOfInvestments(*this, sum.code, sum.counts).storeIn(*this, sum.column);
}

void TSumInvestItem::CalcInvest(const ConstructionInterest &interest)
{
    for (TVyrItem *row : branches()) {
        if (row->HasEcoFlag(AssetFlag::Depreciable))
            static_cast<TCustomInvestItem *>(row)->CalcInvest(interest);
    }
    sumOfThoseWith(AssetFlag::Depreciable, InvestCode::Commissioned).storeIn(*this, Commissioned);
}
