#pragma once

#include "base/money/Fixed.h"

#include <array>

// The ways in which the sales to a counterparty, or the purchases from it, are paid.
namespace Term {

enum Index : int {
    Whole = 0, // all that is sold or bought in the period
    // Its four shares
    AtOnce = 1,
    AgainstAdvance = 2, // purchases: against short-term advances
    ShortDebt = 3,
    AgainstLongAdvance = ShortDebt, // purchases have one debt only, but two kinds of advances
    LongDebt = 4, // purchases: the debt
    // Payments for other periods
    Advance = 5, // purchases: short-term advances
    ShortRepayment = 6,
    LongAdvance = ShortRepayment, // purchases
    LongRepayment = 7, // purchases: of the debt
    Count = 8,
};

inline constexpr std::array Shares = {AtOnce, AgainstAdvance, ShortDebt, LongDebt};
inline constexpr std::array Payments = {Advance, ShortRepayment, LongRepayment};
inline constexpr Fixed WholeShare = Fixed::whole(100'000); // shares are kept with nine decimals

} // namespace Term

constexpr Fixed TermsTolerance = Fixed::whole(1); // of the currency; of a share that is 0.001 %

constexpr bool beyondTolerance(Fixed a, Fixed b) { return a > b + TermsTolerance || a < b - TermsTolerance; }

// What is sold to a counterparty, or bought from it, in one period.
struct Turnover {
    Fixed amount = {}; // without VAT and excise
    Fixed excise = {}, vatBase = {}, vat = {};

    double meanVatRate() const { return double(vat.toReal() / vatBase.toReal()); } // only with a base
    void operator+=(const Turnover &other)
    {
        amount += other.amount;
        excise += other.excise;
        vatBase += other.vatBase;
        vat += other.vat;
    }
};

// The payment terms of one counterparty in one period, and what follows from them.
struct PaymentTerms {
    struct Line {
        Fixed amount = {}, excise = {};
        Fixed computedVat = {};
        // By the user. It waits while there is no VAT to correct, or VAT is given back.
        std::optional<Fixed> correctedVat = {};

        bool isCorrectable() const { return computedVat > Fixed(); }
        Fixed vat() const { return isCorrectable() ? correctedVat.value_or(computedVat) : computedVat; }
    };
    struct Debt {
        // Of the debt at the start of the period. Nothing: the repayment is known as an amount only. Whoever enters an
        // amount clears the percentage, and the other way round.
        std::optional<double> repaidPercent = {};
        Fixed amount = {}, excise = {}, vat = {}; // at its end
    };

    std::array<Fixed, Term::LongDebt + 1> shares = {{{}, Term::WholeShare}};
    std::array<Line, Term::Count> lines = {};
    Debt shortDebt = {}, longDebt = {};
    Fixed paidVat = {}; // in the four shares together
    Fixed vatBase = {};
    double vatRate = 0; // as a fraction; with several rates, their mean
};

// What holds for a counterparty in all periods.
struct TermsRules {
    bool isCustomer = true; // has two debts; a supplier has one
    bool keepsPercent = true; // when a debt changes, its repayment keeps the percentage, else the amount
    bool hasExcise = false, exciseByHand = false;
    std::optional<double> vatRate = 0; // nothing: its rows bear different rates, so the user may correct the VAT
    double firstVatRate = 0; // with different rates, their mean in the first period with a turnover
};

// Whether an amount is repaid although too much was repaid already. It is no part of a debt, so it has no percentage.
constexpr bool isPaidBeyond(Fixed repaid, Fixed owed) { return owed < Fixed() && repaid > Fixed(); }

// Splits the period's turnover by its shares, adds VAT and excise to each payment and carries the debts forward.
// `before` is null in the first period, in which there is nothing to repay.
void settle(PaymentTerms &terms, const PaymentTerms *before, const Turnover &turnover, const TermsRules &rules);

// Excise that was entered by hand for a sale waits while nothing is sold, and while goods are returned.
constexpr bool holdsFor(Fixed entered, Fixed whole)
{
    return whole < Fixed() ? entered <= Fixed() : whole > Fixed() && entered >= Fixed();
}

inline Fixed partByShare(Fixed whole, Fixed share)
{
    if (share.raw() % Fixed::Scale != 0)
        return Fixed::muldiv(whole, share, Term::WholeShare);
    // The usual share has no decimals. With the fraction cancelled, the product fits 64 bits, which is much faster.
    const auto cancelled = [](Fixed number) { return Fixed::fromRaw(number.raw() / Fixed::Scale); };
    return Fixed::muldiv(whole, cancelled(share), cancelled(Term::WholeShare));
}

// What counts of the excise that was entered by hand for one of the shares. No more than there is can be paid at once.
inline Fixed exciseByHand(Fixed entered, Fixed whole, int term, Fixed share)
{
    if (!holdsFor(entered, whole))
        return partByShare(whole, share);
    if (term != Term::AtOnce)
        return entered;
    return whole < Fixed() ? std::max(entered, whole) : std::min(entered, whole);
}
