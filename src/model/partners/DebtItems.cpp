#include "DebtItems.h"

#include "base/libraries/PartnerRecord.h"
#include "model/names/EcoFlag.h"
#include "model/names/PartnerRows.h"
#include "model/rows/ItemSums.h"

namespace {

constexpr ValueColumn partnerDebtColumns[] = {
    {.code = DebtCode::OfPartners, .column = 0, .money = Money::Own, .firstPeriod = 0}};
constexpr ValueColumn openingDebtColumns[] = {
    {.code = DebtCode::Own, .column = 0, .money = Money::Variant, .firstPeriod = 0}};

constexpr RowClass debtClasses[] = {
    {"TPartnerDebtItem", makeRow<TPartnerDebtItem>, partnerDebtColumns},
    {"TPayDebtsItem", makeRow<TPayDebtsItem>, openingDebtColumns},
};

// The codes from DebtCode::Shown on, from the codes under which the row has its opening debt and its repayments.
Fixed shownDebt(const TVyrItem &row, int debt, int repayment, int period, int code)
{
    const int ratio = row.variant()->GetLookUpRatio();
    const auto repaidFrom = [&](int first) { return GetWeightedSum(row, repayment, std::max(first, 1), period); };
    const auto opening = [&] { return GetWeightedSum(row, debt, 0, 0); };
    switch (code) {
    case DebtCode::Shown: return period == 0 ? opening() : repaidFrom(period - ratio + 1);
    case DebtCode::ShownSoFar: return repaidFrom(row.variant()->GetLookUpFromIndex() - ratio + 1);
    case DebtCode::ShownRest: return opening() - repaidFrom(1);
    default: return row.TVyrItem::GetData(period, code);
    }
}

// One column holds the debt and its repayments, so a copy by dates would take one for the other where the plans start
// on different days. The copy starts with what is still owed on its first day; of a debt that was not entered, nothing.
void keepOpeningDebt(const TVyrItem &source, TVyrItem &copy)
{
    const TDateManager &dates = source.variant()->periods(), &newDates = copy.variant()->periods();
    const Fixed atStart = source.value(0, 0);
    Fixed owed = atStart;
    for (int period = 1; period <= source.lastPeriod() && dates.GetDate(period) <= newDates.GetDate(0); ++period)
        owed = owed - source.value(period, 0);
    if (atStart >= Fixed())
        owed = std::max(owed, Fixed());
    if (const std::optional<int> formerStart = newDates.IndexOf(dates.GetDate(0)))
        copy.store(*formerStart, 0, Fixed());
    copy.store(0, 0, owed);
}

bool isSplit(const TPartnerLinksObject &partners) { return partners.GetData(0, DebtCode::OfPartners) != Fixed(); }

} // namespace

int debtorRole(const TVyrItem &debt)
{
    switch (debt.GetIdentNo()) {
    case DebtRow::LongByPartner.ident:
    case DebtRow::ShortByPartner.ident: return TPartnerRecord::Buyer;
    case DebtRow::ForMaterials.ident: return TPartnerRecord::ResourceSupplier;
    case DebtRow::ForAssets.ident: return TPartnerRecord::AssetSupplier;
    case DebtRow::ForServices.ident: return TPartnerRecord::ServiceSupplier;
    default: return TPartnerRecord::Debtor;
    }
}

int TPartnerDebtItem::partnerRole(const TVyrItem &debt) const { return debtorRole(debt); }

Fixed TPartnerDebtItem::GetData(int period, int code) const
{
    if (code != DebtCode::OfPartners)
        return shownDebt(*this, DebtCode::OfPartners, DebtCode::OfPartners, period, code);
    if (period == lastPeriod() + 1)
        return isSplit(*links()) ? value(0, SumColumn) - GetSum(code, 1, lastPeriod()) : Fixed();
    return TCustomerItem::GetData(period, code);
}

void TPartnerDebtItem::CloneTo(TVyrItem &target) const
{
    TCustomerItem::CloneTo(target);
    keepOpeningDebt(*this, target);
}

// Without a figure of the balance sheet, the debt is taken to be what is repaid.
void TPartnerDebtItem::takeOwnersValues()
{
    for (int period = 1; period <= lastPeriod(); ++period)
        store(period, SumColumn, owner()->GetData(period, DebtCode::Own));
    const TVyrItem *balance = owner()->GetImportItem();
    store(0, SumColumn, balance ? balance->GetData(0, 0) : GetSum(DebtCode::OfPartners, 1, lastPeriod()));
}

bool TPayDebtsItem::hasPartners() const { return HasEcoFlag(EcoFlag::Leaf); }

bool TPayDebtsItem::differsFromPartners() const
{
    const auto isSplitPart = [](const TVyrItem *part) { return part->HasEcoFlag(EcoFlag::Leaf) && !part->importKey(); };
    const bool isSplit = importKey() && (hasPartners() || std::ranges::any_of(branches(), isSplitPart));
    const Fixed difference = GetData(0, DebtCode::Unassigned);
    return isSplit && variant()->GetEntType() != Activity::Other
        && (difference > Fixed::fromRaw(1) || difference < Fixed::fromRaw(-1));
}

void TPayDebtsItem::Init()
{
    if (hasPartners() && branches().empty())
        m_partners.ensureDefault();
}

// The opening debt of a row of the balance sheet is set by the family; that of any other total is a sum too.
void TPayDebtsItem::evaluate(PeriodRange periods)
{
    const PeriodRange planned{std::max(periods.from, 1), periods.to};
    for (TVyrItem *part : branches())
        part->evaluate(periods);
    if (!branches().empty() && !HasEcoFlag(EcoFlag::OwnValue)) {
        for (int period : importKey() ? planned : periods)
            store(period, 0, sumOfParts(period, DebtCode::Own));
    } else if (!addends().empty()) {
        for (int period : periods)
            store(period, 0, sumOfParts(period, DebtCode::OfPartners));
    } else if (hasPartners()) {
        for (int period : planned)
            store(period, 0, m_partners.GetData(period, DebtCode::OfPartners));
    }
}

Fixed TPayDebtsItem::sumOfParts(int period, int code) const
{
    Fixed sum;
    for (const TVyrItem *part : branches())
        sum += part->GetData(period, code);
    for (const Addend &part : addends())
        sum += part.row->GetData(period, code);
    return sum;
}

void TPayDebtsItem::CloneTo(TVyrItem &target) const
{
    TSimpleItem::CloneTo(target);
    if (!hasPartners())
        keepOpeningDebt(*this, target);
}

// An enterprise of other activity does not keep its payables by counterparty.
Fixed TPayDebtsItem::ofPartners(int period) const
{
    if (!hasPartners())
        return sumOfParts(period, DebtCode::OfPartners);
    if (period >= 1 && period <= lastPeriod())
        return value(period, 0);
    if (GetGroupNo() == DebtRow::Payables.group && variant()->GetEntType() == Activity::Other)
        return {};
    return m_partners.GetData(period, DebtCode::OfPartners);
}

bool TPayDebtsItem::hasRest() const
{
    return HasChildren() || (importKey() && (!hasPartners() || value(0, 0) != Fixed()));
}

Fixed TPayDebtsItem::GetData(int period, int code) const
{
    if (code == DebtCode::OfPartners)
        return ofPartners(period);
    if (code == DebtCode::Unassigned)
        return GetData(period, DebtCode::Own) - ofPartners(period);
    if (code >= DebtCode::Shown) {
        const int debt = ofPartners(0) != Fixed() ? DebtCode::OfPartners : DebtCode::Own;
        return code == DebtCode::ShownRest && debt == DebtCode::Own && !hasRest()
            ? Fixed()
            : shownDebt(*this, debt, DebtCode::Own, period, code);
    }
    if (period == lastPeriod() + 1)
        return hasRest() ? value(0, 0) - GetSum(DebtCode::Own, 1, lastPeriod()) : Fixed();
    return TSimpleItem::GetData(period, code);
}

void TPayDebtsItem::SetData(int period, int code, Fixed newValue)
{
    if (period < 1 || m_partners.Count() == 0)
        TSimpleItem::SetData(period, code, newValue);
    else if (code == DebtCode::Own && m_partners.only())
        m_partners.only()->SetData(period, DebtCode::OfPartners, newValue);
}

bool TPayDebtsItem::CanStoreValue(int period, int) const
{
    const bool isSum = HasChildren() && !HasEcoFlag(EcoFlag::OwnValue);
    const bool isOwnMeans = // the opening amounts of the other rows come from the balance sheet
        id() == DebtRow::AccumulatedProfit.id() || id() == DebtRow::AccumulatedDepreciation.id();
    return period >= (isOwnMeans ? 0 : 1) && period <= lastPeriod() && !isSum && m_partners.Count() < 2;
}

QString TPayDebtsItem::fullName() const
{
    if (GetGroupNo() == DebtRow::Receivables.group && parent())
        return parent()->GetName().section(u' ', 0, 0) + QStringLiteral(" дебиторская задолженность");
    return GetName().left(1).toUpper() + GetName().mid(1);
}

void registerDebtRows() { registerRows(debtClasses); }
