#pragma once

#include "TermsCodes.h"

#include "base/libraries/PartnerRecord.h"
#include "model/rows/DescItem.h"

// A counterparty has a row of payment terms in each of its roles, TPartnerRecord::Buyer to Debtor.
inline constexpr std::array PartnerRoles = {TPartnerRecord::Buyer, TPartnerRecord::ResourceSupplier,
    TPartnerRecord::AssetSupplier, TPartnerRecord::ServiceSupplier, TPartnerRecord::Debtor};

int groupOfRole(int role); // RowGroup::Customers, Suppliers, AssetSuppliers or Debts
constexpr int othersIdent(int role) { return 10 + role; } // of the row for all counterparties that aren't listed

// The format versions of a variant's file that brought something new to the payment terms.
namespace PartnerFormat {
enum Version : int {
    Counterparties = 9,
    Vat = 11, // apart from the amounts
    Debts = 14, // with their repayment in per cent
    Excise = 27,
};
}

// From this day on the VAT of an advance is deducted when the advance is paid.
inline const QDate AdvanceVatReform(2009, 1, 1);

// Payment terms in one role: of one counterparty, or the total of all.
class TBasePartnerItem : public TDescItem {
public:
    static constexpr int AllPartners = -1; // the id of a total

    using TDescItem::TDescItem;

    int partnerId() const { return m_partnerId; }
    int role() const { return m_role; }
    void setPartner(int partnerId, int role);

    virtual bool HasExcise() const = 0;
    Fixed paidBy(int period, int term) const; // with VAT and excise
    bool keepsRepaidPercent() const; // when a debt changes; else its repayments keep their amounts

    Kind GetValueKind(int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;
    void CloneTo(TVyrItem &target) const override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    bool isCustomer() const;
    bool hasMark(std::uint32_t mark) const { return (m_marks & mark) != 0; }
    void setMark(std::uint32_t mark, bool on) { m_marks = on ? m_marks | mark : m_marks & ~mark; }

    // PartnerCash.cpp
    Fixed cashLine(int period, int code) const;
    virtual Fixed landPaid(int period) const = 0; // at once, outside the terms
    virtual Fixed openingDebtRepaid(int period, RowKey debt) const = 0;

private:
    int m_partnerId = AllPartners, m_role = TPartnerRecord::Buyer;
    std::uint32_t m_marks = 0; // bits of PartnerMark
};

std::optional<char> percentModeOption(int partnerGroup); // the variant's option behind keepsRepaidPercent
