#include "DebtItems.h"
#include "PartnersFamily.h"

#include "model/economy/Claim.h"
#include "model/economy/PeriodText.h"
#include "model/names/StatementRows.h"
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

// Advances of the opening balance that may be set off. They needn't be split among the counterparties.
class OpeningAdvances {
public:
    OpeningAdvances(Fixed all, std::map<int, Fixed> ofPartners = {}) : m_ofPartners(std::move(ofPartners))
    {
        for (const auto &[partner, advance] : m_ofPartners)
            all = all - advance;
        m_unsplit.add(std::max(all, Fixed()));
    }
    Fixed excessOf(int partner, Fixed amount)
    {
        Fixed &own = m_ofPartners[partner];
        const Fixed covered = std::min(own, amount);
        own = own - covered;
        return m_unsplit.excessOf(amount - covered);
    }

private:
    std::map<int, Fixed> m_ofPartners;
    Claim m_unsplit;
};

Fixed openingBalance(const VariantContext &plan, BalanceLine::Ident line)
{
    const TVyrItem *row = plan.findRow(BalanceLine::key(line));
    return row ? row->GetData(0, 0) : Fixed();
}

// Those that the suppliers return in money can't be set off.
OpeningAdvances openingAdvancesPaid(const TFamily &partners)
{
    const TVyrItem &paid = requireRow(partners, DebtRow::AdvancesPaid);
    const TVyrItem &byPartner = requireRow(partners, DebtRow::AdvancesByPartner);
    const int rest = paid.lastPeriod() + 1;
    std::map<int, Fixed> ofPartners;
    for (const TCustomerItem *row : partnerLinksOf(byPartner, RowGroup::Debts)->rows()) {
        if (const Fixed advance = row->GetData(rest, DebtCode::OfPartners); advance > Fixed())
            ofPartners[row->partnerId().value_or(TPartnerRecord::OthersID)] += advance;
    }
    const Fixed longTerm = openingBalance(*partners.variant(), BalanceLine::LongTermAdvancesPaid);
    return {paid.GetData(rest, DebtCode::Own) + longTerm, std::move(ofPartners)};
}

using Excesses = std::vector<std::pair<int, Fixed>>; // by period

Excesses repaidBeyondDebt(const TPartnerItem &partner, Term::Index deferred, Term::Index repayment)
{
    Excesses found;
    Claim debt;
    for (int period = 1; !partner.isBlank(repayment) && period <= partner.lastPeriod(); ++period) {
        found.emplace_back(period, debt.excessOf(partner.paidBy(period, repayment)));
        debt.add(partner.paidBy(period, deferred)); // it can be repaid from the next period on
    }
    return found;
}

// Long-term advances become short-term ones in time, so both count together.
Excesses setOffBeyondAdvances(const TPartnerItem &partner, OpeningAdvances &opening)
{
    const bool hasLongTerm = partner.GetGroupNo() != RowGroup::Customers;
    if (partner.isBlank(Term::AgainstAdvance) && (!hasLongTerm || partner.isBlank(Term::AgainstLongAdvance)))
        return {};
    const auto sum = [&](int period, Term::Index shortTerm, Term::Index longTerm) {
        return partner.paidBy(period, shortTerm) + (hasLongTerm ? partner.paidBy(period, longTerm) : Fixed());
    };
    Excesses found;
    Claim advances;
    for (int period = 1; period <= partner.lastPeriod(); ++period) {
        advances.add(sum(period, Term::Advance, Term::LongAdvance));
        const Fixed lacking = advances.excessOf(sum(period, Term::AgainstAdvance, Term::AgainstLongAdvance));
        found.emplace_back(period, opening.excessOf(partner.partnerId(), lacking));
    }
    return found;
}

template<class... What>
void report(TPartnerItem &partner, const Excesses &excesses,
    ProblemFor<QString, QString, What..., Fixed, QString> problem, const What &...what)
{
    const VariantContext &context = *partner.variant();
    for (const auto &[period, excess] : excesses) {
        if (isNoticeable(excess, context))
            partner.AddError(period, problem, PeriodText(partner, period, MonthCase::Nominative), partner.GetName(),
                what..., excess.inUnits(context.GetScaleValue()), context.GetMoneyUnitCaption().toLower());
    }
}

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
        const Fixed computedVat = now.lines[Term::Whole].computedVat;
        if (checksVat && beyondTolerance(now.paidVat, computedVat)) {
            const QString how =
                now.paidVat > computedVat ? QStringLiteral("превышает сумму") : QStringLiteral("меньше суммы");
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
        return repaid > std::max(owed.excise, Fixed()) + TermsTolerance;
    };
    if (overpays(Term::LongRepayment, before.longDebt))
        AddError(period, problems.longExciseOverpaid, when(), GetName());
    if (isCustomer() && overpays(Term::ShortRepayment, before.shortDebt))
        AddError(period, Problem::CustomersShortTermExciseOverpaid, when(), GetName());
}

// By counterparty, what is repaid can't exceed its debt, and what is set off not its advances.
void TPartnersFamily::checkPayments()
{
    errors.DeleteAll({Problem::LongTermReceivablesOverpaid, Problem::ShortTermReceivablesOverpaid,
        Problem::PayablesOverpaid, Problem::ReceivedAdvancesOverused, Problem::PaidAdvancesOverused});
    OpeningAdvances received(openingBalance(*variant(), BalanceLine::AdvancesReceived)),
        paid = openingAdvancesPaid(*this);
    for (TVyrItem *row : total(RowGroup::Customers).branches()) {
        auto &customer = static_cast<TPartnerItem &>(*row);
        report(customer, repaidBeyondDebt(customer, Term::LongDebt, Term::LongRepayment),
            Problem::LongTermReceivablesOverpaid);
        report(customer, repaidBeyondDebt(customer, Term::ShortDebt, Term::ShortRepayment),
            Problem::ShortTermReceivablesOverpaid);
        report(customer, setOffBeyondAdvances(customer, received), Problem::ReceivedAdvancesOverused);
    }
    const QString resources =
        variant()->GetEntType() == Activity::Trade ? QStringLiteral("товары") : QStringLiteral("ресурсы");
    for (const auto &[group, what] :
        {std::pair(RowGroup::Suppliers, resources), {RowGroup::AssetSuppliers, QStringLiteral("ОС и НА")}}) {
        for (TVyrItem *row : total(group).branches()) {
            auto &supplier = static_cast<TPartnerItem &>(*row);
            report(supplier, repaidBeyondDebt(supplier, Term::LongDebt, Term::LongRepayment), Problem::PayablesOverpaid,
                what);
            report(supplier, setOffBeyondAdvances(supplier, paid), Problem::PaidAdvancesOverused, what);
        }
    }
}
