#pragma once

#include "PaymentTerms.h"

// Value codes of the payment terms of a counterparty, and of their totals. Amounts are money without VAT and excise.
namespace TermsCode {

constexpr int amount(int term) { return term; }
constexpr int vat(int term) { return 8 + term; } // as paid, perhaps corrected by the user
constexpr int excise(int term) { return 16 + term; }
constexpr int computedVat(int term) { return 24 + term; }
constexpr int percent(int term) { return 32 + term; } // of the turnover; of a repayment: of the debt
constexpr int share(int term) { return 64 + term; } // the same with Term::WholeShare for all

enum Code : int {
    Turnover = 0,
    AgainstAdvance = 2, // purchases: against short-term advances
    AgainstLongAdvance = 3,
    Vat = 8,
    VatAgainstAdvance = 10,
    VatAgainstLongAdvance = 11,
    Excise = 16,
    ExciseAgainstAdvance = 18,
    ExciseAgainstLongAdvance = 19,
    VatBase = 72,
    VatRate = 95, // a fraction
    // At the end of the period. What is owed to a supplier counts as a long-term debt.
    LongDebt = 73,
    ShortDebt = 78,
    VatInLongDebt = 83,
    ExciseInLongDebt = 84,
    VatInShortDebt = 88,
    ExciseInShortDebt = 89,
    // VAT that is set off against advances, and was deducted when they were paid
    ShortAdvanceVat = 90,
    LongAdvanceVat = 91,
    FirstShown = 200, // from here on: sums of the linked rows over the periods that are shown as one
};

// These have names too, for the postings of the forecast.
static_assert(AgainstLongAdvance == amount(Term::AgainstLongAdvance) && Vat == vat(Term::Whole)
    && VatAgainstAdvance == vat(Term::AgainstAdvance) && ExciseAgainstAdvance == excise(Term::AgainstAdvance));

} // namespace TermsCode

// Money that comes from customers and goes to suppliers, with VAT and excise.
namespace CashLine {

enum Code : int {
    Received = 150,
    ReceivedAtOnce = 151,
    AdvancesReceived = 152,
    DebtsReceived = 153,
    ShortDebtsReceived = 154,
    LongDebtsReceived = 155,
    NewDebtsReceived = 156, // that arose within the plan
    NewShortDebtsReceived = 157,
    NewLongDebtsReceived = 158,
    OpeningShortDebtsReceived = 159,
    OpeningLongDebtsReceived = 160,
    AllReceived = 161, // of a total: the same as Received

    Paid = 170,
    PaidAtOnce = 171,
    AdvancesPaid = 172,
    ShortAdvancesPaid = 173,
    LongAdvancesPaid = 174,
    DebtsPaid = 175,
    NewDebtsPaid = 176,
    OpeningDebtsPaid = 177,
    PaidWithoutAdvances = 178,
    PaidAtOnceWithLand = 181,
    PaidWithLand = 182, // without advances

    Balance = 185, // received less paid
};

constexpr bool isReceipt(int code) { return code >= Received && code <= AllReceived; }
constexpr bool isPayment(int code) { return code >= Paid && code <= PaidWithLand; }

} // namespace CashLine
