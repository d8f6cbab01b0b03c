#include "Queries.h"

#include "model/leasing/LeasingFamily.h"
#include "model/loans/LoanSums.h"
#include "model/loans/LoansFamily.h"
#include "model/names/LoanRows.h"

using namespace Qt::StringLiterals;

namespace {

// The part of the interest that falls on what is still owed at the period's end.
Fixed interestOnBalance(std::span<TLoanItem *const> loans, int period)
{
    Fixed sum;
    for (const TLoanItem *loan : loans) {
        const Fixed balance = loan->GetData(period, TLoanItem::Balance);
        const Fixed debt = balance + loan->GetData(period, TLoanItem::Repaid);
        sum += Fixed::muldiv(loan->GetData(period, TLoanItem::InterestToPay), balance, debt);
    }
    return sum;
}

} // namespace

std::optional<Param> TLoanItem::GetParam(int question, int index, int code) const
{
    if (question == RowQuery::Name && IsNewAgreement() && std::size_t(index) < ScheduleLines.size())
        return LoanRowCaptions(kind(), ScheduleLines[std::size_t(index)]);
    return question == LoanQuery::IsDeleted ? int(IsDeleted()) : TDescItem::GetParam(question, index, code);
}

std::optional<Param> TLoansFamily::GetParam(int question, int index, int extra) const
{
    const int period = index;
    switch (question) {
    case LoanQuery::LoanItem: return FindItem(ItemId::of(index, extra));
    case LoanQuery::Balance: return sumOfLoans(loans(), period, TLoanItem::Balance);
    case LoanQuery::InterestOnBalance: return interestOnBalance(loans(), period);
    case LoanQuery::Obtained: return sumOfLoans(loans(), period, TLoanItem::Obtained);
    case LoanQuery::InterestToPay: return sumOfLoans(loans(), period, TLoanItem::InterestToPay);
    default: return std::nullopt;
    }
}

std::optional<Param> TCustomLeasingItem::GetParam(int question, int index, int code) const
{
    const auto amountOf = [&](int rowKind) { return GetAgreement().GetAgreementRow(rowKind).GetData(index, 0); };
    const bool isTotal = info().role == LeasingRole::Total && kind() != LeasingKind::Totals;
    switch (question) {
    case RowQuery::Name: return isTotal ? u"%1 (%2)"_s.arg(GetName(), GetAgreement().GetName()) : GetName();
    case LoanQuery::IsDeleted: return int(IsDeleted());
    case LoanQuery::HoldsEnteredValues: return isEntered() || kind() == LeasingKind::Cost ? -1 : 0;
    case LoanQuery::LeasingPayments: return amountOf(LeasingKind::ToPay);
    case LoanQuery::LeasingVat: return amountOf(LeasingKind::VatToPay);
    case LoanQuery::LeasingRowOfKind: return GetAgreement().FindRowByKind(index);
    case LoanQuery::ServiceCount: return int(GetAgreement().GetAgreementRow(LeasingKind::Services).branches().size());
    default: return TDescItem::GetParam(question, index, code);
    }
}

std::optional<Param> TRootLeasingTotal::GetParam(int question, int period, int code) const
{
    return question == RowQuery::Name ? u"%1 (всего)"_s.arg(GetName()) : TDescItem::GetParam(question, period, code);
}

std::optional<Param> TLeasingFamily::GetParam(int question, int index, int) const
{
    switch (question) {
    case LoanQuery::LeasingSum: {
        TVyrItem *const sum = FindItem(ItemId::of(0, index));
        return sum ? sum : FindItem(LeasingRow::Root);
    }
    case LoanQuery::LastLeasingGroup: return lastGroup();
    case LoanQuery::CurrentLeasingGroup: return currentGroup;
    default: return std::nullopt;
    }
}
