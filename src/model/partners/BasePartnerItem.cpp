#include "BasePartnerItem.h"

#include "base/text/ItemFlags.h"
#include "model/names/Groups.h"
#include "model/names/Options.h"

int groupOfRole(int role)
{
    switch (role) {
    case TPartnerRecord::Buyer: return RowGroup::Customers;
    case TPartnerRecord::ResourceSupplier: return RowGroup::Suppliers;
    case TPartnerRecord::AssetSupplier: return RowGroup::AssetSuppliers;
    default: return RowGroup::Debts;
    }
}

std::optional<char> percentModeOption(int partnerGroup)
{
    switch (partnerGroup) {
    case RowGroup::Customers: return Option::ReceivablesInPercent;
    case RowGroup::Suppliers: return Option::PayablesInPercent;
    case RowGroup::AssetSuppliers: return Option::AssetPayablesInPercent;
    default: return std::nullopt;
    }
}

void TBasePartnerItem::setPartner(int partnerId, int role)
{
    m_partnerId = partnerId;
    m_role = role;
    if (Host())
        Host()->childrenChanged();
}

bool TBasePartnerItem::isCustomer() const { return GetGroupNo() == RowGroup::Customers; }

bool TBasePartnerItem::keepsRepaidPercent() const
{
    const std::optional<char> option = percentModeOption(GetGroupNo());
    return option && variant()->hasOption(*option);
}

Kind TBasePartnerItem::GetValueKind(int code) const
{
    const auto isOneOf = [code](auto... codes) { return ((code == int(codes)) || ...); };
    constexpr int Sold = TermsCode::FirstShown, Bought = TermsCode::FirstShown + 4; // sum, then quantity and price
    if (code >= 0 && code < TermsCode::percent(Term::Whole))
        return Kind::Money;
    if (code >= TermsCode::percent(Term::Whole) && code < TermsCode::percent(Term::Count))
        return code == TermsCode::percent(Term::Advance) ? Kind::None : Kind::Percent;
    if (code > TermsCode::share(Term::Whole) && code < TermsCode::share(Term::Count))
        return code == TermsCode::share(Term::Advance) ? Kind::None : Kind::Coefficient;
    if (isOneOf(Sold + 1, Bought + 1))
        return Kind::Quantity;
    if (isOneOf(Sold + 2, Bought + 2))
        return Kind::Price;
    const bool isAmount = isOneOf(Sold, Bought, TermsCode::LongDebt, TermsCode::ShortDebt, TermsCode::VatInLongDebt,
        TermsCode::ExciseInLongDebt, TermsCode::VatInShortDebt, TermsCode::ExciseInShortDebt);
    return isAmount || CashLine::isReceipt(code) || CashLine::isPayment(code) ? Kind::Money : Kind::None;
}

void TBasePartnerItem::CloneTo(TVyrItem &target) const
{
    TDescItem::CloneTo(target);
    auto &copy = static_cast<TBasePartnerItem &>(target);
    copy.setPartner(m_partnerId, m_role);
    copy.m_marks = m_marks;
}

void TBasePartnerItem::SaveHeadToStream(TagWriter &writer) const
{
    TDescItem::SaveHeadToStream(writer);
    writer.WriteInteger(m_partnerId);
    writer.WriteInteger(m_role);
    writer.WriteBoolean(keepsRepaidPercent());
    writer.WriteString(ItemFlagsToLetters(m_marks));
}

void TBasePartnerItem::LoadHeadFromStream(TagReader &reader)
{
    TDescItem::LoadHeadFromStream(reader);
    const int partnerId = reader.ReadInteger();
    const int role = reader.ReadInteger();
    if (role < PartnerRoles.front() || role > PartnerRoles.back() || groupOfRole(role) != GetGroupNo())
        throw EReadError();
    setPartner(partnerId, role);
    if (!isFromBefore(PartnerFormat::Debts))
        reader.ReadBoolean(); // a copy of the variant's option
    if (!isFromBefore(PartnerFormat::Excise))
        m_marks = LettersToItemFlags(reader.ReadString());
}
