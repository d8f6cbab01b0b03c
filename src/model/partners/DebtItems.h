#pragma once

#include "PartnerLinks.h"

#include "model/statements/SimpleItems.h"

// Value codes of the debts that exist when the plan starts. Money, VAT included. Period 0 holds the debt at the start,
// the planned periods its repayments, and the period after the last answers what remains. A part that has no opening
// debt yet answers nothing there: what is left of the debt that it belongs to stands in the row above.
namespace DebtCode {

enum Code : int {
    Own = 0, // by the opening balance sheet
    OfPartners = 73, // by the counterparties
    Unassigned = 74, // the first less the second
    Shown = 200, // of the periods that are shown as one
    ShownRest = 217, // at the end of the period
    ShownSoFar = 273, // repaid since the first period that is shown
};

} // namespace DebtCode

// What one counterparty owes, or is owed, when the plan starts.
class TPartnerDebtItem final : public TCustomerItem {
public:
    using TCustomerItem::TCustomerItem;

    int PartnerGroup() const override { return RowGroup::Debts; }
    int partnerRole(const TVyrItem &debt) const override;
    Fixed GetData(int period, int code) const override;
    void CloneTo(TVyrItem &target) const override;

protected:
    void takeOwnersValues() override;
};

// A debt of the opening balance sheet and its repayment. Some are split among counterparties, and are their sum.
class TPayDebtsItem final : public TSimpleItem, public PartnerOwner {
public:
    using TSimpleItem::TSimpleItem;

    QString fullName() const; // as it stands outside its group: "Долгосрочная дебиторская задолженность"
    bool hasPartners() const;
    bool differsFromPartners() const; // its figure of the balance sheet, from the sum of their opening debts
    TPartnerLinksObject *GetPartnerLinks(int) override { return hasPartners() ? &m_partners : nullptr; }
    Fixed partnerVatRate() const override { return {}; }

    void Init() override;
    void evaluate(PeriodRange periods) override;
    void CloneTo(TVyrItem &target) const override;

    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override;
    Kind GetValueKind(int) const override { return Kind::Money; }
    bool CanStoreValue(int period, int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

private:
    bool hasRest() const;
    Fixed ofPartners(int period) const;
    Fixed sumOfParts(int period, int code) const;

    TPartnerLinksObject m_partners{*this, "TPartnerDebtItem"};
};

int debtorRole(const TVyrItem &debt); // of the counterparties among which it is split
void registerDebtRows();
