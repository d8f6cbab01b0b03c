#pragma once

#include "PaymentTerms.h"

#include "model/economy/CustomEcoItem.h"
#include "model/names/Groups.h"

class TPartnerItem;
class TPartnerLinksObject;

// Value codes that every customer and supplier row answers, in the variant's money.
namespace LinkCode {

enum Code : int {
    Amount = 70, // that the payment terms split: without VAT and excise
    Vat = 71, // paid to or by the counterparty; none on exports and imports
    VatBase = 72,
};

} // namespace LinkCode

// Marks of a counterparty and of its rows. Files store them as letters.
namespace PartnerMark {

enum Bit : std::uint32_t {
    Import = 0x1,
    Export = 0x2,
    Excise = 0x4,
    SalePayments = 0x20, // of a buyer of goods; only files bring it
    ExciseByHand = 0x20000,
};

constexpr Bit foreign(int partnerGroup) { return partnerGroup == RowGroup::Customers ? Export : Import; }

} // namespace PartnerMark

// A column that files hold, although nothing is kept in it.
constexpr ValueColumn unusedColumn(int column) { return {.code = -1 - column, .column = column, .entered = false}; }

// The part of a product, resource, asset or debt that falls to one counterparty. It stands in two lists, its owner's
// and its counterparty's, but not in the tree of its family. Its ident is that of the counterparty's terms.
class TCustomerItem : public TCustomEcoItem {
public:
    using TCustomEcoItem::TCustomEcoItem;

    virtual int PartnerGroup() const = 0; // RowGroup::Customers, Suppliers, AssetSuppliers or Debts
    virtual int partnerRole(const TVyrItem &owner) const; // which counterparties can have such a row

    TVyrItem *owner() const;
    TPartnerLinksObject *links() const { return m_links; }
    TPartnerItem *partner() const { return m_partner; }
    std::optional<int> partnerId() const;
    int LinkGroupIndex() const; // the role of its counterparty
    bool isTraded() const; // sold or bought, by an owner that counts; debts are not

    bool hasMarkOf(std::uint32_t marks) const { return (m_marks & marks) != 0; }
    // Export and import are marks of the counterparty: they hold for all its rows.
    bool isForeign() const { return hasMarkOf(PartnerMark::foreign(PartnerGroup())); }
    void setForeign(bool foreign);
    void takeForeignMark(bool foreign); // for this row alone
    virtual bool HasExcise() const;
    // Along with the price; imports pay it at the customs.
    bool paysExcise() const { return HasExcise() && !isForeign(); }

    const MoneyUnit &moneyUnit() const { return m_moneyUnit; }
    void setMoneyUnit(const MoneyUnit &unit); // converts nothing
    bool hasOwnMoneyUnit() const { return m_moneyUnit != variantsUnit(); }
    void ChangeCurrency(int from, int to);

    virtual Fixed OwnersVATRate() const; // a fraction
    virtual void addTurnovers(std::span<Turnover> sums, PeriodRange periods) const; // the sums go by period
    bool hasTurnover() const; // in any period
    virtual Fixed landCost(int /*period*/) const { return {}; } // paid at once, outside the payment terms

    bool hasEntries() const override; // beside the prices, which a new row has too
    void copyValuesFrom(const TCustomerItem &source); // of the same owner

    QString GetName() const override;
    bool IsStandard() const override; // the row of the other counterparties
    bool HasChildren() const override { return false; }
    void hangUnder(TVyrItem &owner) override;
    void Init() override;
    void evaluate(PeriodRange) override { }
    void CloneTo(TVyrItem &target) const override;

    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override { TVyrItem::SetData(period, code, value); }
    Kind GetValueKind(int code) const override;
    bool CanStoreValue(int period, int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;
    void takeLeave() override;

protected:
    // The first columns of every class; a class without quantities has the sum alone.
    enum Column { SumColumn, QuantityColumn, PriceColumn };

    virtual Fixed amount(int period) const { return value(period, SumColumn); }
    virtual Fixed excise(int /*period*/) const { return {}; } // asked only while paysExcise
    virtual bool applies(int /*code*/) const { return true; } // customs need an import, say; else the code reads 0
    virtual EcoSet newRowFlags() const;
    virtual void takeOwnersValues();
    void addTurnoversOf(std::span<const Fixed> amounts, std::span<Turnover> sums, PeriodRange periods) const;
    bool isPlanned(int period) const { return period >= 1 && period <= lastPeriod(); }

    void joined() override;
    void stored(int period, int column) override;

private:
    friend class TPartnerItem;
    friend class TPartnerLinksObject;

    Turnover turnover(int period) const;
    void enter(TPartnerLinksObject *links);
    void AttachToMaster();
    void SetPartnerLink(TPartnerItem *partner);
    void marksChanged();
    void changeUnit(double factor);
    bool hasQuantity() const;
    void takePrices(const TCustomerItem &other);
    MoneyUnit variantsUnit() const { return {variant()->GetCurrencyID(), double(variant()->GetScaleValue())}; }

    TPartnerLinksObject *m_links = nullptr;
    TPartnerItem *m_partner = nullptr;
    std::uint32_t m_marks = 0;
    MoneyUnit m_moneyUnit;
};
