#pragma once

#include "CustomerItem.h"

class TPartnerLinksObject;

// A row that is sold, bought or owed, and whose amounts are split among counterparties.
class PartnerOwner {
public:
    virtual ~PartnerOwner() = default;

    // For RowGroup::Customers, Suppliers, AssetSuppliers or Debts. A row with one list answers it for any group.
    virtual TPartnerLinksObject *GetPartnerLinks(int group) = 0;
    virtual Fixed partnerVatRate() const = 0; // per cent
    virtual bool partnersBearExcise() const { return false; }
    virtual bool isKeptInMoney() const { return false; } // then a quantity never changes a sum
};

// The group tells whose partner it is. Throws EReadError when the owner's number is too high, as in a damaged file.
ItemId partnerRowId(int partnerGroup, const TVyrItem &owner, int partnerIdent);

TPartnerLinksObject *partnerLinksOf(const TVyrItem &row, int group); // nothing for a row without partners

// The customer or supplier rows of one owner, in the order in which windows list them. The rows belong to the owner's
// family, and end when the owner does.
class TPartnerLinksObject final : private RowObserver {
public:
    template<class Owner>
    TPartnerLinksObject(Owner &owner, const char *rowClass) : m_owner(owner), m_terms(owner), m_rowClass(rowClass)
    {
        m_owner.attach(*this);
    }
    ~TPartnerLinksObject() override { m_owner.detach(*this); }
    TPartnerLinksObject(const TPartnerLinksObject &) = delete;
    TPartnerLinksObject &operator=(const TPartnerLinksObject &) = delete;

    TVyrItem &owner() const { return m_owner; }
    const PartnerOwner &terms() const { return m_terms; }
    std::span<TCustomerItem *const> rows() const { return m_rows; }
    int Count() const { return int(m_rows.size()); }
    TCustomerItem *only() const { return Count() == 1 ? m_rows.front() : nullptr; }
    TCustomerItem *FindPartnerLink(int partnerId) const;

    // The value of the only row. Of several, money and quantities add up; prices don't, and count 0.
    Fixed GetData(int period, int code) const;

    // While nothing is sold or bought, the price of the first one that has any tells what it would cost.
    Fixed firstPrice(int period) const;

    // Whether some bring back exactly what others take: then there are quantities, though they add up to 0.
    bool evensOut(int period) const;

    bool bringsUnpriced(int period) const; // something is sold or bought for which no price has been entered

    // Store sums of all rows in a column of the owner: of one of their columns, or of a value that may not apply.
    void passColumn(PeriodRange periods, int column, int ownersColumn) const;
    void passValue(PeriodRange periods, int code, int ownersColumn, bool applies = true) const;

    // What is typed for the owner goes to its only partner; money, if the partner keeps it in the variant's unit.
    bool canWriteThrough(int code) const;
    bool writeThrough(int period, int code, Fixed value);

    // For the Init of a leaf. Without rows it takes those of the row above it, else ensureDefault.
    void ensureRows();
    TCustomerItem &ensureDefault(); // the first row; without any, one for the other partners with the owner's values
    TCustomerItem &add(const TPartnerItem &partner); // at the prices of the first row
    void remove(TCustomerItem &row);
    void clear();
    void move(int from, int to);
    void moveTo(TPartnerLinksObject &target); // a group hands them to its first row, the last row hands them back

    void PassExcise(); // after the owner has become excisable, or has ceased to be
    void changeUnit(double factor); // of measure: quantities grow by the factor

private:
    friend class TCustomerItem;

    void rowEnds() override;
    Owned<TCustomerItem> makeRow() const;
    TCustomerItem &adopt(Owned<TCustomerItem> row, int partnerIdent);

    TVyrItem &m_owner;
    const PartnerOwner &m_terms;
    const char *const m_rowClass;
    std::vector<TCustomerItem *> m_rows;
};
