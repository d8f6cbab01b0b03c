#pragma once

#include "TaxItems.h"

// The tax on extracted minerals stands among the costs. A product that is a mineral makes its row and ends it.

// The total of that tax, shown while some product bears it.
class TSumMineralTaxItem final : public TExpensesTaxItem {
public:
    using TExpensesTaxItem::TExpensesTaxItem;

protected:
    void branchJoined(TVyrItem &) override { SetDeleted(false); }
    void branchLeft() override;
};

// The tax on a mineral other than oil. Base and rate are entered; the base is a quantity with the flag CommonUnit. Of a
// mineral that is taxed by its value but not sold, the tax follows the cost, so that only its rate is entered; a base
// that was entered waits for the sales.
class TMineralTaxItem final : public TaxExpense {
public:
    static constexpr const char *ClassName = "TMineralTaxItem";
    using TaxExpense::TaxExpense;

    void changeBase(bool toQuantity); // else to the value of the mineral
    void SetNewUnitValue(int unit, double factor) override; // of the product
    bool followsCost(int period) const;
    void followCost(int period, Fixed base, Fixed tax);
    Fixed GetSValue(int period) const override;
    Fixed GetNValue(int period) const override;
    bool CanStoreValue(int period, int code) const override;
    void evaluate(PeriodRange) override { } // its import key names the product, not a base
    bool NoCommonUnit() const override { return !HasEcoFlag(EcoFlag::CommonUnit); }
    bool IsQuantityFixed() const override { return false; }
    Kind GetValueKind(int code) const override { return taxValueKind(*this, code); }

protected:
    void stored(int period, int column) override { followTaxEdit(*this, period, column); }
};

class TOilSectionItem;

// The tax on oil: so much a tonne, less in sections of the field that are nearly exhausted.
// The sections are no branches, since to the cost price this row is one cost.
class TOilTaxItem final : public TaxExpense {
public:
    static constexpr const char *ClassName = "TOilTaxItem";
    using TaxExpense::TaxExpense;

    const std::vector<TOilSectionItem *> &sections() const { return m_sections; }
    TOilSectionItem &addSection(const QString &name, const TVyrItem *after = nullptr); // else as the last one
    int LiveChildCount() const override { return int(m_sections.size()); }

    void Init() override;
    void evaluate(PeriodRange periods) override;
    void SetNewUnitValue(int unit, double factor) override; // of the product, in which the sections are planned too
    Kind GetValueKind(int code) const override { return taxValueKind(*this, code); }
    bool CanStoreValue(int, int) const override { return false; }
    void takeLeave() override; // its sections end with it

private:
    double tonnesPerUnit();
    Fixed mostRounding(double tonnes) const;

    friend class TOilSectionItem;
    std::vector<TOilSectionItem *> m_sections;
};

// A part of an oil field.
class TOilSectionItem final : public TCustomHeaderItem {
public:
    static constexpr const char *ClassName = "TOilSectionItem";
    enum Code : int {
        Depletion = 0, // the coefficient by which the rate is lowered
        Production = 1, // quantity; that of an only section is the product's output
    };
    using TCustomHeaderItem::TCustomHeaderItem;

    TOilTaxItem *field() const { return m_field; }

    bool IsStandard() const override { return false; }
    bool CanDelete() const override { return m_field && m_field->sections().size() > 1; }
    bool CanStoreValue(int period, int code) const override;
    bool isTyped(int period, int column) const override;
    void hangUnder(TVyrItem &parent) override;
    void takeLeave() override;

private:
    TOilTaxItem *m_field = nullptr;
};

void registerMineralTaxItems();
