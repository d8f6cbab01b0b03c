#include "CustomerItem.h"
#include "DebtItems.h"
#include "PartnerItem.h"

#include "model/economy/CalendarPoints.h"
#include "model/names/EcoFlag.h"
#include "model/names/PartnerRows.h"

// What others read from the terms of a counterparty, and from their totals.

Fixed TBasePartnerItem::paidBy(int period, int term) const
{
    return GetData(period, TermsCode::amount(term)) + GetData(period, TermsCode::vat(term))
        + GetData(period, TermsCode::excise(term));
}

Fixed TPartnerItem::openingDebtRepaid(int period, RowKey debt) const
{
    const auto found = std::ranges::find(m_linked, RowGroup::Debts + debt.ident, &TCustomerItem::GetGroupNo);
    return found == m_linked.end() ? Fixed() : (*found)->GetData(period, DebtCode::OfPartners);
}

Fixed TPartnerItem::landPaid(int period) const
{
    Fixed paid;
    for (const TCustomerItem *row : m_linked)
        paid += row->isTraded() ? row->landCost(period) : Fixed();
    return paid;
}

Fixed TBasePartnerItem::cashLine(int period, int code) const
{
    const auto sum = [&](auto... lines) { return (cashLine(period, lines) + ...); };
    const bool buysAssets = GetGroupNo() == RowGroup::AssetSuppliers;

    switch (code) {
    case CashLine::ReceivedAtOnce:
    case CashLine::PaidAtOnce: return paidBy(period, Term::AtOnce);
    case CashLine::PaidAtOnceWithLand: return paidBy(period, Term::AtOnce) + (buysAssets ? landPaid(period) : Fixed());
    }
    if (GetGroupNo() == RowGroup::Debts)
        return code == CashLine::OpeningDebtsPaid ? openingDebtRepaid(period, DebtRow::ForServices) : Fixed();
    if (isCustomer() != CashLine::isReceipt(code))
        return {};

    switch (code) {
    case CashLine::Received: return sum(CashLine::ReceivedAtOnce, CashLine::AdvancesReceived, CashLine::DebtsReceived);
    case CashLine::AdvancesReceived: return paidBy(period, Term::Advance);
    case CashLine::DebtsReceived: return sum(CashLine::ShortDebtsReceived, CashLine::LongDebtsReceived);
    case CashLine::ShortDebtsReceived: return sum(CashLine::NewShortDebtsReceived, CashLine::OpeningShortDebtsReceived);
    case CashLine::LongDebtsReceived: return sum(CashLine::NewLongDebtsReceived, CashLine::OpeningLongDebtsReceived);
    case CashLine::NewDebtsReceived: return sum(CashLine::NewShortDebtsReceived, CashLine::NewLongDebtsReceived);
    case CashLine::NewShortDebtsReceived: return paidBy(period, Term::ShortRepayment);
    case CashLine::NewLongDebtsReceived: return paidBy(period, Term::LongRepayment);
    case CashLine::OpeningShortDebtsReceived: return openingDebtRepaid(period, DebtRow::ShortByPartner);
    case CashLine::OpeningLongDebtsReceived: return openingDebtRepaid(period, DebtRow::LongByPartner);

    case CashLine::Paid: return sum(CashLine::PaidWithLand, CashLine::AdvancesPaid);
    case CashLine::AdvancesPaid: return sum(CashLine::ShortAdvancesPaid, CashLine::LongAdvancesPaid);
    case CashLine::ShortAdvancesPaid: return paidBy(period, Term::Advance);
    case CashLine::LongAdvancesPaid: return paidBy(period, Term::LongAdvance);
    case CashLine::DebtsPaid: return sum(CashLine::NewDebtsPaid, CashLine::OpeningDebtsPaid);
    case CashLine::NewDebtsPaid: return paidBy(period, Term::LongRepayment);
    case CashLine::OpeningDebtsPaid:
        return openingDebtRepaid(period, buysAssets ? DebtRow::ForAssets : DebtRow::ForMaterials);
    case CashLine::PaidWithoutAdvances: return sum(CashLine::DebtsPaid, CashLine::PaidAtOnce);
    case CashLine::PaidWithLand: return sum(CashLine::DebtsPaid, CashLine::PaidAtOnceWithLand);
    default: return TDescItem::GetData(period, code);
    }
}

// Of the VAT that is set off against advances, the part that comes from advances paid since the reform. Short-term
// advances are used within a year, long-term ones after a year at the earliest.
Fixed TPartnerItem::AdvanceVATOffset(int period, int code) const
{
    const QDate yearAfter = AdvanceVatReform.addDays(365);
    const TDateManager &dates = variant()->periods();
    const bool isShort = code == TermsCode::ShortAdvanceVat, inFirstYear = dates.GetDate(period - 1) < yearAfter;
    if (!isShort && inFirstYear)
        return {};
    const int setOff = TermsCode::vat(isShort ? Term::AgainstAdvance : Term::AgainstLongAdvance);
    const int advanced = TermsCode::vat(isShort ? Term::Advance : Term::LongAdvance);
    const Fixed vat = value(period, setOff);
    const int reformIndex = dates.IndexOfDate(AdvanceVatReform).value_or(-1);
    const bool isAllNew = reformIndex < 0 || (isShort && !inFirstYear);
    if (isAllNew || vat <= Fixed())
        return vat;

    const int first = std::max(reformIndex, 1);
    const int last = isShort ? std::max(period - 1, first) : period - periodsPerYear(dates.kind());
    Fixed open;
    for (int earlier = first; earlier <= last; ++earlier) {
        const Fixed used = GetData(earlier, setOff);
        if (used > Fixed() && (isShort || dates.GetDate(earlier - 1) > yearAfter))
            open = std::max(open - used, Fixed());
        open += GetData(earlier, advanced);
    }
    return std::min(vat, open);
}

Fixed TPartnerItem::shownTurnover(int period, int code) const
{
    const Kind kind = GetValueKind(code);
    if (kind == Kind::Price)
        return shownTurnover(period, code - 2) / shownTurnover(period, code - 1);
    if (kind == Kind::None)
        return TVyrItem::GetData(period, code);
    Fixed sum;
    if (kind == Kind::Money || (kind == Kind::Quantity && QuantitiesComparable())) {
        for (const TCustomerItem *row : tradedRows())
            sum += row->GetData(period, code);
    }
    return sum;
}

// They are when all rows of the family have one unit, or when the owners stand in one group that has.
bool TPartnerItem::QuantitiesComparable() const
{
    const std::vector<TCustomerItem *> rows = tradedRows();
    if (rows.size() < 2)
        return true;
    const TVyrItem *group = rows.front()->owner()->parent(), *root = group;
    while (root && root->GetIdentNo() != 0)
        root = root->parent();
    if (root && root->HasEcoFlag(EcoFlag::CommonUnit))
        return true;
    return group && group->HasEcoFlag(EcoFlag::CommonUnit)
        && std::ranges::all_of(rows, [group](const TCustomerItem *row) { return row->owner()->parent() == group; });
}
