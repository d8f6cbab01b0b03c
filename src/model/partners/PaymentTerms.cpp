#include "PaymentTerms.h"

namespace {

using TermsLine = PaymentTerms::Line;
using TermsDebt = PaymentTerms::Debt;

constexpr double AllOfDebt = 100; // per cent

Fixed partOf(Fixed amount, long double fraction)
{
    return amount == Fixed() ? amount : Fixed::nearest(static_cast<long double>(amount.raw()) * fraction);
}

Fixed percentOf(Fixed amount, double percent) { return partOf(amount, static_cast<long double>(percent) / AllOfDebt); }

double percentageOf(Fixed part, Fixed whole)
{
    return part == Fixed() || whole == Fixed() ? 0 : double(part.toReal() / whole.toReal() * AllOfDebt);
}

// With several rates and no turnover to weigh them by, the last known mean holds, or before any turnover the first one.
double meanVatRate(const Turnover &turnover, const PaymentTerms *before, const TermsRules &rules)
{
    if (rules.vatRate)
        return *rules.vatRate;
    if (turnover.vatBase != Fixed())
        return turnover.meanVatRate();
    return before ? before->vatRate : rules.firstVatRate;
}

void setComputedVat(TermsLine &line, Fixed vat, const TermsRules &rules)
{
    if (rules.vatRate)
        line.correctedVat.reset();
    line.computedVat = vat;
}

void chargeVat(TermsLine &line, double rate, const TermsRules &rules)
{
    setComputedVat(line, partOf(line.amount + line.excise, rate), rules);
}

// Excise that is entered by hand stays, unless everything is paid at once. What isn't paid bears none.
void splitExcise(PaymentTerms &terms, const TermsRules &rules)
{
    const Fixed whole = terms.lines[Term::Whole].excise;
    const bool isByHand = rules.exciseByHand && terms.shares[Term::AtOnce] != Term::WholeShare;
    for (Term::Index term : Term::Shares) {
        Fixed &excise = terms.lines[term].excise;
        const Fixed share = terms.shares[term];
        excise = isByHand && share != Fixed() ? exciseByHand(excise, whole, term, share) : partByShare(whole, share);
    }
}

void chargeAdvance(TermsLine &advance, double vatRate, const TermsRules &rules)
{
    if (!holdsFor(advance.excise, advance.amount))
        advance.excise = {};
    chargeVat(advance, vatRate, rules);
}

// Works out the percentage from the amount, or the amount from the percentage. An amount that was entered for a debt
// which was repaid too much already stays when there is a debt again.
void matchRepayment(Fixed &amount, std::optional<double> &percent, Fixed owed, const TermsRules &rules)
{
    if (percent && (rules.keepsPercent || amount == Fixed()))
        amount = percentOf(owed, *percent);
    else if (owed == Fixed() || amount == Fixed() || isPaidBeyond(amount, owed))
        percent.reset();
    else if (!percent || percentOf(owed, *percent) != amount) // else it is as it was entered
        percent = percentageOf(amount, owed);
}

// A repayment takes its part of the excise in the debt. So it does with the VAT where rates differ, and a debt that is
// repaid in full leaves no VAT behind.
void repay(TermsLine &repayment, std::optional<double> &percent, const TermsDebt &owed, double vatRate,
    const TermsRules &rules)
{
    const bool takesBack = !rules.keepsPercent && repayment.amount == Fixed() && owed.amount < Fixed();
    if (takesBack) { // a percentage that was entered for a debt waits for the next one
        repayment = {};
        return;
    }
    matchRepayment(repayment.amount, percent, owed.amount, rules);
    const double repaid = percent ? *percent : percentageOf(repayment.amount, owed.amount);
    if (!rules.exciseByHand)
        repayment.excise = percentOf(owed.excise, repaid);
    else if (!holdsFor(repayment.excise, repayment.amount))
        repayment.excise = {};

    const bool isFull = percent == AllOfDebt && repayment.amount == owed.amount && repayment.excise == owed.excise;
    const bool owesOtherVat = owed.vat > Fixed() && owed.vat != repayment.computedVat;
    if (isFull && owesOtherVat && repayment.isCorrectable()) // the correction was meant for the VAT as it was
        repayment.correctedVat.reset();
    if (!rules.vatRate || isFull)
        setComputedVat(repayment, percentOf(owed.vat, repaid), rules);
    else
        chargeVat(repayment, vatRate, rules);
}

void carryDebt(TermsDebt &debt, const TermsDebt *owed, const TermsLine &deferred, TermsLine &repayment, double vatRate,
    const TermsRules &rules)
{
    if (owed) {
        repay(repayment, debt.repaidPercent, *owed, vatRate, rules);
    } else {
        repayment = {};
        debt.repaidPercent.reset();
    }
    const TermsDebt start = owed ? *owed : TermsDebt();
    debt.amount = start.amount - repayment.amount + deferred.amount;
    debt.excise = start.excise - repayment.excise + deferred.excise;
    debt.vat = start.vat - repayment.vat() + deferred.vat();
}

} // namespace

void settle(PaymentTerms &terms, const PaymentTerms *before, const Turnover &turnover, const TermsRules &rules)
{
    auto &lines = terms.lines;
    if (!rules.hasExcise) {
        for (TermsLine &line : lines)
            line.excise = {};
    }
    terms.vatBase = turnover.vatBase;
    terms.vatRate = meanVatRate(turnover, before, rules);
    lines[Term::Whole] = {.amount = turnover.amount, .excise = turnover.excise, .computedVat = turnover.vat};

    splitExcise(terms, rules);
    terms.paidVat = {};
    for (Term::Index term : Term::Shares) {
        lines[term].amount = partByShare(turnover.amount, terms.shares[term]);
        chargeVat(lines[term], terms.vatRate, rules);
        terms.paidVat += lines[term].vat();
    }
    chargeAdvance(lines[Term::Advance], terms.vatRate, rules);

    carryDebt(terms.longDebt, before ? &before->longDebt : nullptr, lines[Term::LongDebt], lines[Term::LongRepayment],
        terms.vatRate, rules);
    if (rules.isCustomer) {
        carryDebt(terms.shortDebt, before ? &before->shortDebt : nullptr, lines[Term::ShortDebt],
            lines[Term::ShortRepayment], terms.vatRate, rules);
    } else {
        chargeAdvance(lines[Term::LongAdvance], terms.vatRate, rules);
    }
}
