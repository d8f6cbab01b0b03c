#include "PartnerItem.h"

#include "model/economy/PeriodText.h"
#include "model/names/Groups.h"
#include "model/problems/ProblemTable.h"

namespace {

// The same problem has a number of its own for each kind of turnover.
struct TermsProblems {
    ProblemWith<QString, QString> sharesNotWhole;
    ProblemWith<QString, QString, QString> vatDiffers;
    ProblemWith<QString, QString, Fixed, QString, Fixed, QString> exciseDiffers;
    ProblemWith<QString, QString> longExciseOverpaid;
};

constexpr TermsProblems ProductsSold = {Problem::ProductsSoldSharesNotWhole, Problem::ProductsSoldVatDiffers,
    Problem::ProductsSoldExciseDiffers, Problem::CustomersLongTermExciseOverpaid};
constexpr TermsProblems GoodsSold = {Problem::GoodsSoldSharesNotWhole, Problem::GoodsSoldVatDiffers,
    Problem::GoodsSoldExciseDiffers, Problem::CustomersLongTermExciseOverpaid};
constexpr TermsProblems ServicesSold = {Problem::ServicesSoldSharesNotWhole, Problem::ServicesSoldVatDiffers,
    Problem::ServicesSoldExciseDiffers, Problem::CustomersLongTermExciseOverpaid};
constexpr TermsProblems ResourcesBought = {Problem::ResourcesBoughtSharesNotWhole, Problem::ResourcesBoughtVatDiffers,
    Problem::ResourcesBoughtExciseDiffers, Problem::SuppliersLongTermExciseOverpaid};
constexpr TermsProblems GoodsBought = {Problem::GoodsBoughtSharesNotWhole, Problem::GoodsBoughtVatDiffers,
    Problem::GoodsBoughtExciseDiffers, Problem::SuppliersLongTermExciseOverpaid};
constexpr TermsProblems AssetsBought = {Problem::AssetsBoughtSharesNotWhole, Problem::ResourcesBoughtVatDiffers,
    Problem::ResourcesBoughtExciseDiffers, Problem::SuppliersLongTermExciseOverpaid};

const TermsProblems &termsProblems(int group, int activity)
{
    const bool trades = activity == Activity::Trade;
    if (group == RowGroup::Customers)
        return activity == Activity::Services ? ServicesSold : trades ? GoodsSold : ProductsSold;
    if (group == RowGroup::Suppliers)
        return trades ? GoodsBought : ResourcesBought;
    return AssetsBought;
}

constexpr Fixed TermsTolerance = Fixed::whole(1); // of the currency; of a share that is 0.001 %

bool beyondTolerance(Fixed a, Fixed b) { return a > b + TermsTolerance || a < b - TermsTolerance; }

} // namespace

void TPartnerItem::CheckProblems(PeriodRange periods, std::span<const PaymentTerms> terms)
{
    const TermsProblems &problems = termsProblems(GetGroupNo(), variant()->GetEntType());
    const bool checksVat = GetGroupNo() != RowGroup::AssetSuppliers, exciseByHand = HasExcise() && !IsExciseByPercent();
    DeleteProblems(periods);
    for (int period : periods) {
        const PaymentTerms &now = terms[std::size_t(period)];
        const auto when = [&] { return PeriodText(*this, period, MonthCase::Nominative); };
        Fixed shares;
        for (Term::Index term : Term::Shares)
            shares += now.shares[term];
        if (beyondTolerance(shares, Term::WholeShare))
            AddError(period, problems.sharesNotWhole, when(), GetName());
        const PaymentTerms::Line &whole = now.lines[Term::Whole];
        if (checksVat && beyondTolerance(whole.vat, whole.computedVat)) {
            const QString how =
                whole.vat > whole.computedVat ? QStringLiteral("превышает сумму") : QStringLiteral("меньше суммы");
            AddError(period, problems.vatDiffers, when(), GetName(), how);
        }
        if (exciseByHand)
            checkExcise(period, now, terms[std::size_t(period - 1)]);
    }
}

void TPartnerItem::checkExcise(int period, const PaymentTerms &terms, const PaymentTerms &before)
{
    const VariantContext &context = *variant();
    const TermsProblems &problems = termsProblems(GetGroupNo(), context.GetEntType());
    const auto when = [&] { return PeriodText(*this, period, MonthCase::Nominative); };
    const PaymentTerms::Line &whole = terms.lines[Term::Whole];

    Fixed excise;
    for (Term::Index term : Term::Shares)
        excise += terms.lines[term].excise;
    if (beyondTolerance(excise, whole.excise)) {
        const QString unit = context.GetMoneyUnitCaption();
        AddError(period, problems.exciseDiffers, when(), GetName(), excise.inUnits(context.GetScaleValue()), unit,
            whole.excise.inUnits(context.GetScaleValue()), unit);
    }
    const auto overpays = [&terms](Term::Index repayment, const PaymentTerms::Debt &owed) {
        const Fixed repaid = terms.lines[repayment].excise;
        return repaid != Fixed() && repaid > owed.excise + TermsTolerance;
    };
    if (overpays(Term::LongRepayment, before.longDebt))
        AddError(period, problems.longExciseOverpaid, when(), GetName());
    if (isCustomer() && overpays(Term::ShortRepayment, before.shortDebt))
        AddError(period, Problem::CustomersShortTermExciseOverpaid, when(), GetName());
}
