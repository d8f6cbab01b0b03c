#pragma once

#include "StandardTaxes.h"
#include "TaxCodes.h"

#include "model/economy/TwinLink.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/statements/SimpleItems.h"

// Sum, base and rate of a tax stand in the columns of sum, quantity and price.
inline constexpr auto taxColumns = withColumns(ecoColumns,
    {
        {.code = TaxCode::Paid, .column = 3, .money = Money::Variant, .entered = false},
        {.code = TaxCode::FederalShare, .column = 4, .kind = Kind::Percent},
        {.code = TaxCode::RegionalShare, .column = 5, .kind = Kind::Percent},
        {.code = TaxCode::LocalShare, .column = 6, .kind = Kind::Percent},
    });

// After an edit of one of them: sum = base x rate. An entered sum changes the rate, never the base.
void followTaxEdit(TCustomEcoItem &tax, int period, int column);
Kind taxValueKind(const TVyrItem &tax, int code);
int storedTaxColumns(int version); // of files that do not tell

// What every tax has besides its amounts: a split between the budgets, and terms of payment in another family.
class TaxPart {
public:
    explicit TaxPart(TVyrItem &tax) : m_tax(tax) { }

    void bindPayment();
    void endPayment() { m_payment.endTwin(); }
    void mirrorDeletion() { m_payment.mirrorDeletion(m_tax); }
    void loaded(); // from a template, it has no shares yet
    void fillBlankShares(); // only where nobody can have entered a 0: a row that is new, or comes back
    void settle(PeriodRange periods); // checks the split; a tax without terms is paid in its period
    bool hasUsualShares(int period) const; // nobody has typed another split

private:
    void CheckBudgetShares(PeriodRange periods);

    TVyrItem &m_tax;
    TwinLink m_payment;
};

// A tax, on whichever base class the family that holds it needs.
template<class Base> class TaxOn : public Base {
public:
    using Base::Base;

    void Init() override
    {
        Base::Init();
        m_tax.bindPayment();
    }
    void CreateParam(const ItemParams &params) override
    {
        const ItemId before = this->id();
        Base::CreateParam(params);
        if (this->id() != before)
            m_tax.fillBlankShares();
    }
    void SetDeleted(bool deleted) override
    {
        const bool comesBack = this->IsDeleted() && !deleted;
        Base::SetDeleted(deleted);
        m_tax.mirrorDeletion();
        if (comesBack)
            m_tax.fillBlankShares();
    }
    void LoadHeadFromStream(TagReader &reader) override
    {
        Base::LoadHeadFromStream(reader);
        m_tax.loaded();
    }
    void takeLeave() override
    {
        m_tax.endPayment();
        Base::takeLeave();
    }

    void evaluate(PeriodRange periods) override
    {
        if (this->IsDeleted())
            return;
        periods.from = std::max(periods.from, 1);
        if (!evaluateStandardTax(*this, periods))
            Base::evaluate(periods);
        m_tax.settle(periods);
    }

    Kind GetValueKind(int code) const override { return taxValueKind(*this, code); }
    bool CanStoreValue(int period, int code) const override
    {
        if (isBudgetShare(code))
            return period >= 1 && period <= this->lastPeriod();
        return Base::CanStoreValue(period, code) && !(code == TaxCode::Base && this->importKey());
    }
    bool isTyped(int period, int column) const override
    {
        const ValueColumn *const place = this->rowClass().column(column);
        return place && isBudgetShare(place->code) // also of a tax whose amounts are worked out
            ? this->value(period, column) != Fixed() && !m_tax.hasUsualShares(period)
            : Base::isTyped(period, column);
    }

protected:
    void stored(int period, int column) override { followTaxEdit(*this, period, column); }
    bool handsOver() const override { return false; } // the rows below a tax have bases and rates of their own

private:
    TaxPart m_tax{*this};
};

// A tax or a base in the family of taxes; in trade and services also a tax among the costs.
class TTaxesItem : public TaxOn<TCustomEcoItem> {
public:
    static constexpr const char *ClassName = "TTaxesItem";
    using TaxOn::TaxOn;

    bool IsStandard() const override;
    void SetData(int period, int code, Fixed value) override; // a general rate of VAT is that of rows in other families
    bool CanStoreValue(int period, int code) const override;
    void CopyPeriodData(int code, int from, int to) override; // its own values, not those of the rows below
    void ClearPeriodData(int code, int from, int to) override;

protected:
    void stored(int period, int column) override;

private:
    bool takesRateOnly() const;
};

// An expense whose quantity is the base of a tax. Work in progress does not split it.
class TaxExpense : public TExpensesItem {
public:
    using TExpensesItem::TExpensesItem;

    Fixed GetQuantityValue(int period) const override { return GetNValue(period); }
    void SetData(int period, int code, Fixed value) override;
};

// A tax among the costs of production, which is shared out among the products like any overhead.
class TExpensesTaxItem : public TaxOn<TaxExpense> {
public:
    static constexpr const char *ClassName = "TExpensesTaxItem";
    using TaxOn::TaxOn;
};

inline constexpr auto expenseTaxColumns = withExpenseTable(taxColumns);

// A total of taxes, accrued and paid. No file holds it.
class TTaxGroupItem final : public TOneDataItem {
public:
    static constexpr const char *ClassName = "TTaxGroupItem";
    using TOneDataItem::TOneDataItem;

    void evaluate(PeriodRange periods) override;
    Fixed GetData(int period, int code) const override;
};

void registerTaxItems();
