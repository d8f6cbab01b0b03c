#pragma once

#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/names/RevenueRows.h"
#include "model/plan/costs/PeriodCostsFamily.h"

// The goods of a plan of trade, with their customers and suppliers.
class TGoodsFamily final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TGoodsFamily";
    TGoodsFamily() : TTreeFamily(Family::Goods) { }
    const char *className() const override { return ClassName; }

    TVyrItem *GetRootItem() const override { return FindItem(GoodsRow::Total); }
    void Parse() override;
    void Evaluate(int from, int to) override;

protected:
    int highestIdent() const override { return INT16_MAX - RowGroup::Suppliers; }

private:
    void checkOpeningGoods();
};

// The costs of a plan of trade. With what the goods sold have cost to buy they make the full cost of sales.
class TExpensesFamily final : public PeriodCostsFamily {
public:
    static constexpr const char *ClassName = "TExpensesFamily";
    TExpensesFamily() : PeriodCostsFamily(Family::TradeCosts) { }
    const char *className() const override { return ClassName; }

    void Parse() override;
    void Evaluate(int from, int to) override;
    void LoadTailFromStream(TagReader &reader) override;

protected:
    QString MapClassName(const QString &stored) const override;

private:
    void ensureStaff();
    void checkCostsOfSales();
};

void registerTrade();
