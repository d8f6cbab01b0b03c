#pragma once

#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/RevenueRows.h"
#include "model/plan/costs/PeriodCostsFamily.h"

// The revenue of a plan that has neither products nor goods, with its customers.
class PlanRevenueFamily : public TTreeFamily {
public:
    TVyrItem *GetRootItem() const override { return FindItem(RevenueRow::Total); }
    void Parse() override;
    void Evaluate(int from, int to) override;

protected:
    int highestIdent() const override { return INT16_MAX - RowGroup::Customers; }
    explicit PlanRevenueFamily(const char16_t *nameWithVat) : TTreeFamily(Family::Revenue), m_nameWithVat(nameWithVat)
    {
    }

private:
    const char16_t *const m_nameWithVat;
};

class TPlanServiceFamily final : public PlanRevenueFamily {
public:
    static constexpr const char *ClassName = "TPlanServiceFamily";
    TPlanServiceFamily() : PlanRevenueFamily(u"Выручка от реализации услуг (с НДС)") { }
    const char *className() const override { return ClassName; }
};

class TPlanGainFamily final : public PlanRevenueFamily {
public:
    static constexpr const char *ClassName = "TPlanGainFamily";
    TPlanGainFamily() : PlanRevenueFamily(u"Выручка от реализации (с НДС)") { }
    const char *className() const override { return ClassName; }
};

// The costs of a plan of services or of other activity.
class TPlanExpensesFamily final : public PeriodCostsFamily {
public:
    static constexpr const char *ClassName = "TPlanExpensesFamily";
    const char *className() const override { return ClassName; }

    TVyrItem *FindItem(ItemId id) const override;
    void Parse() override;
    void Evaluate(int from, int to) override;
    void LoadTailFromStream(TagReader &reader) override;

protected:
    QString MapClassName(const QString &stored) const override;
};

void registerServices();
