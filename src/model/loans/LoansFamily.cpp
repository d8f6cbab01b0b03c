#include "LoansFamily.h"

#include "LoanServiceFamily.h"
#include "LoanSums.h"

#include "model/economy/OtherCurrency.h"
#include "model/names/LoanRows.h"
#include "model/objects/ClassRegistry.h"

namespace {

constexpr const char *TotalLoanClass = "TTotalLoanItem";

constexpr struct {
    RowKey row;
    LoanFilter filter;
} loanTotals[] = {
    {LoanRow::OpeningDebts, {.newAgreement = false}},
    {LoanRow::NewAgreements, {.newAgreement = true}},
    {LoanRow::Credits, {.kind = LoanKind::Credit}},
    {LoanRow::Loans, {.kind = LoanKind::Loan}},
    {LoanRow::BudgetLoans, {.kind = LoanKind::BudgetLoan}},
    {LoanRow::Total, {}},
};

constexpr ValueColumn loanTotalColumn(int code)
{
    return {.code = code, .column = code, .firstPeriod = 0, .entered = false, .stored = false};
}

constexpr ValueColumn loanTotalColumns[] = {
    loanTotalColumn(LoanTotalValue::Balance),
    loanTotalColumn(LoanTotalValue::Obtained),
    loanTotalColumn(LoanTotalValue::Repaid),
    loanTotalColumn(LoanTotalValue::InterestToPay),
};

} // namespace

void registerLoans()
{
    static constexpr RowClass totalClass[] = {{TotalLoanClass, makeRow<TDescItem>, loanTotalColumns}};
    registerRows(totalClass);
    registerLoanItem();
    ClassRegistry::add<TLoansFamily>();
    ClassRegistry::add<TSubLoansFamily>();
}

TLoansFamily::TLoansFamily() : TTreeFamily(Family::Loans) { }

std::vector<TLoanItem *> TLoansFamily::loans() const
{
    std::vector<TLoanItem *> found;
    for (TVyrItem *row : rows()) {
        if (!row->IsDeleted())
            found.push_back(static_cast<TLoanItem *>(row));
    }
    return found;
}

int TLoansFamily::NextAgreementIdent(bool newAgreement) const
{
    int highest = 0;
    for (const TVyrItem *row : rows()) {
        if (static_cast<const TLoanItem *>(row)->IsNewAgreement() == newAgreement)
            highest = std::max(highest, row->GetIdentNo());
    }
    return highest + 1;
}

TLoanItem &TLoansFamily::addLoan(const LoanItemCreateStruct &terms)
{
    auto &loan = static_cast<TLoanItem &>(CreateObjectByClassName(QLatin1StringView(TLoanItem::ClassName)));
    loan.setTerms(terms);
    return loan;
}

// Loans form no tree and keep the order in which they were added.
void TLoansFamily::Parse()
{
    for (const auto &total : loanTotals)
        ensureRow({.className = TotalLoanClass, .id = total.row, .listed = false});
}

// A debt that is left when its agreement ends stays in the totals, as it does in the forecast balance.
void TLoansFamily::Evaluate(int from, int to)
{
    errors.Clear();
    warnings.Clear();
    const std::vector<TLoanItem *> all = loans();
    for (TLoanItem *loan : all) {
        loan->evaluate({from, to});
        loan->CheckLoan();
        checkCurrency(*loan, loan->terms().unit.currency);
    }
    for (const auto &total : loanTotals) {
        TVyrItem &row = *FindItem(total.row);
        const std::vector<TLoanItem *> summed = total.filter.select(all);
        sumOfDebts(summed, {from, to}).storeIn(row, LoanTotalValue::Balance);
        sumOfLoans(summed, {from, to}, TLoanItem::Obtained).storeIn(row, LoanTotalValue::Obtained);
        sumOfLoans(summed, {from, to}, TLoanItem::Repaid).storeIn(row, LoanTotalValue::Repaid);
        sumOfLoans(summed, {from, to}, TLoanItem::InterestToPay).storeIn(row, LoanTotalValue::InterestToPay);
    }
}

void TLoansFamily::CloneTo(TFamily &target) const
{
    target.Clear();
    for (const TLoanItem *loan : loans()) {
        if (!loan->IsNewAgreement() || loan->terms().term.overlaps(target.variant()->periods()))
            target.addCopy(*loan);
    }
}

void TLoansFamily::ShiftByMonths(int months)
{
    for (TLoanItem *loan : loans()) {
        if (loan->CanShiftByMonths())
            loan->ShiftByMonths(months);
    }
}
