#include "Queries.h"

#include "model/partners/DebtItems.h"
#include "model/partners/PartnersFamily.h"
#include "model/plan/taxes/PaymentFamily.h"

std::optional<Param> TBasePartnerItem::GetParam(int question, int period, int code) const
{
    switch (question) {
    case RowQuery::HasExcise: return int(HasExcise());
    case RowQuery::PartnerId: return m_partnerId;
    default: return TDescItem::GetParam(question, period, code);
    }
}

std::optional<Param> TCustomerItem::GetParam(int question, int period, int code) const
{
    switch (question) {
    case RowQuery::Name: {
        if (!owner())
            return GetName();
        const auto *debt = dynamic_cast<const TPayDebtsItem *>(owner());
        return GetName() + QStringLiteral(". ") + (debt ? debt->fullName() : owner()->GetName());
    }
    case RowQuery::HasExcise: return int(paysExcise());
    case RowQuery::PartnerId: return partnerId().value_or(INT_MIN);
    default: return TCustomEcoItem::GetParam(question, period, code);
    }
}

std::optional<Param> TPayDebtsItem::GetParam(int question, int period, int code) const
{
    return question == RowQuery::Name ? fullName() : TSimpleItem::GetParam(question, period, code);
}

std::optional<Param> TPartnersFamily::GetParam(int question, int index, int extra) const
{
    switch (question) {
    case Query::RepaysInPercent: return int(IsGroupPercentMode(index));
    case Query::Partners: return &m_list;
    case Query::PartnerTerms:
        if (index == TBasePartnerItem::AllPartners)
            return &total(groupOfRole(extra));
        return FindPartnerRow(index, extra);
    case Query::LinkPartners: return int(!hasNamedPartners()); // the directory keeps no general list to link them to
    default: return std::nullopt;
    }
}

std::optional<Param> TPaymentFamily::GetParam(int question, int index, int) const
{
    if (question != Query::RepaysInPercent)
        return std::nullopt;
    return int(IsPercentMode(PaymentKind(index)));
}
