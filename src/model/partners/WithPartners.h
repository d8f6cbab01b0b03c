#pragma once

#include "PartnerLinks.h"

#include "model/economy/CustomEcoItem.h"
#include "model/names/Groups.h"

#include <optional>

// Windows edit a row through its only customer or supplier by codes that lie this far behind the partner's own.
inline constexpr int OnlyPartnerShift = 40;

// Those codes. A row that has them among its columns reads its own values under them.
namespace OnlyPartnerCode {
enum Code : int { SoldSum = 40, SoldQuantity, SoldPrice, BoughtSum = 44, BoughtQuantity, BoughtPrice };
}

struct PartnerClasses { // of a row's partner rows; it has at least one of the two
    const char *customers = nullptr, *suppliers = nullptr;
};

// A planned row that is sold to customers, bought from suppliers, or both. Only leaves have partner rows: the first row
// below a leaf takes them over, and the last one gives them back.
template<class Base> class WithPartners : public Base, public PartnerOwner {
public:
    WithPartners(const RowClass &rowClass, PartnerClasses classes) : Base(rowClass)
    {
        if (classes.customers)
            m_customers.emplace(*this, classes.customers);
        if (classes.suppliers)
            m_suppliers.emplace(*this, classes.suppliers);
    }

    TPartnerLinksObject *GetPartnerLinks(int group) override
    {
        return m_suppliers && (group == RowGroup::Suppliers || !m_customers) ? &*m_suppliers : &*m_customers;
    }
    Fixed partnerVatRate() const override { return this->GetNDSRate(); }

    void Init() override
    {
        Base::Init();
        if (this->sumsRows())
            dropPartners();
        else
            forPartners([](TPartnerLinksObject &links) { links.ensureRows(); });
    }

    // The only partner is asked itself, so that a price shows before there is a quantity.
    Fixed GetData(int period, int code) const override
    {
        const TPartnerLinksObject *links = linksBehind(*this, code);
        return links && links->only() ? links->GetData(period, code - OnlyPartnerShift) : Base::GetData(period, code);
    }

    void SetData(int period, int code, Fixed amount) override
    {
        if (TPartnerLinksObject *links = linksBehind(*this, code))
            links->writeThrough(period, code - OnlyPartnerShift, amount);
        else
            Base::SetData(period, code, amount);
    }

    bool CanStoreValue(int period, int code) const override
    {
        const TPartnerLinksObject *links = linksBehind(*this, code);
        if (!links)
            return isEnteredHere(period, code) && TVyrItem::CanStoreValue(period, code);
        return period > 0 && TVyrItem::CanStoreValue(period, code) && links->canWriteThrough(code - OnlyPartnerShift);
    }

    void SetNewUnitValue(int unit, double factor) override
    {
        if (unit != this->GetUnitCode())
            forPartners([factor](TPartnerLinksObject &links) { links.changeUnit(factor); });
        Base::SetNewUnitValue(unit, factor);
    }

protected:
    virtual bool isEnteredHere(int /*period*/, int /*code*/) const { return false; } // in the row, not in its partners

    TPartnerLinksObject &customers() { return *m_customers; }
    TPartnerLinksObject &suppliers() { return *m_suppliers; }

    void stored(int, int) override { } // prices are the business of the partners and of the evaluation

    void handOver(TCustomEcoItem &heir) override
    {
        Base::handOver(heir);
        auto *row = dynamic_cast<WithPartners *>(&heir);
        if (row && m_customers)
            m_customers->moveTo(*row->m_customers);
        if (row && m_suppliers)
            m_suppliers->moveTo(*row->m_suppliers);
    }

    // A group that is made to hold older rows has begun as a leaf, with partners.
    void branchJoined(TVyrItem &branch) override
    {
        Base::branchJoined(branch);
        if (!this->variant()->GetInUse())
            dropPartners();
    }

private:
    template<class Row> static auto *linksBehind(Row &row, int code)
    {
        using namespace OnlyPartnerCode;
        auto &links = code < BoughtSum ? row.m_customers : row.m_suppliers;
        return links && code >= SoldSum && code <= BoughtPrice ? &*links : nullptr;
    }

    template<class Visit> void forPartners(Visit visit)
    {
        if (m_customers)
            visit(*m_customers);
        if (m_suppliers)
            visit(*m_suppliers);
    }

    void dropPartners()
    {
        forPartners([](TPartnerLinksObject &links) { links.clear(); });
    }

    std::optional<TPartnerLinksObject> m_customers, m_suppliers;
};

// The same with a VAT rate of its own. A row that is given none starts with the rate that its base class answers.
template<class Base> class WithPartnersAndVat : public WithPartners<Base> {
public:
    using WithPartners<Base>::WithPartners;

    Fixed GetNDSRate() const override { return m_vatRate ? *m_vatRate : Base::GetNDSRate(); }
    void SetNDSRate(Fixed percent) override
    {
        if (std::exchange(m_vatRate, percent) != percent)
            this->reshaped();
    }
    Fixed *ownVatRate() override { return m_vatRate ? &*m_vatRate : nullptr; }

    void Init() override
    {
        m_vatRate = GetNDSRate();
        WithPartners<Base>::Init();
    }

protected:
    void saveVatRate(TagWriter &writer) const { writer.WriteFloat(double(GetNDSRate().toReal())); }
    void loadVatRate(TagReader &reader) { m_vatRate = Fixed::fromReal(reader.ReadFloat()).value_or(Fixed()); }

    void handOver(TCustomEcoItem &heir) override
    {
        if (&heir == this->parent())
            heir.SetNDSRate(GetNDSRate());
        WithPartners<Base>::handOver(heir);
    }

private:
    std::optional<Fixed> m_vatRate; // per cent
};
