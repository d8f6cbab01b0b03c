#pragma once

#include "CostItem.h"

class NormList;

// A cost that goes into the cost price of the products. Beside what was spent it has the parts that lie in the
// output, the work in progress and the sales of each period; in a plan its family fills them, by SetData.
class TCustomExpensesItem : public TCostItem {
public:
    using TCostItem::TCostItem;

    virtual Fixed GetProductionValue(int period) const { return GetSValue(period); }
    virtual Fixed GetQuantityValue(int period) const { return GetNValue(period); }
    virtual Fixed GetSemiProductValue(int period) const { return GetSValue(period); }
    Fixed GetProductsShareValue(int period) const; // CostCode::InProgress
    Fixed GetSummedValue(int period) const; // EcoCode::Spent

    Entry GetInTotal() const override;
    Fixed GetData(int period, int code) const override;

private:
    bool isAnalysedAsReported() const;
};

// Appends the columns that every TExpensesItem needs to those that its class stores.
template<std::size_t Count> constexpr auto withExpenseTable(const std::array<ValueColumn, Count> &columns)
{
    const int first = std::ranges::max(columns, {}, &ValueColumn::column).column + 1;
    const auto worked = [first](int code, int place, Kind kind) {
        const int firstPeriod = code == CostCode::InProgress ? 0 : 1;
        return ValueColumn{.code = code,
            .column = first + place,
            .kind = kind,
            .firstPeriod = firstPeriod,
            .entered = false,
            .stored = false};
    };
    return withColumns(columns,
        {worked(EcoCode::ReportedSum, 0, Kind::Money), worked(EcoCode::InOutput, 1, Kind::Money),
            worked(CostCode::OutputQuantity, 2, Kind::Quantity), worked(CostCode::WithSemiProducts, 3, Kind::Money),
            worked(CostCode::InProgress, 4, Kind::Money)});
}

inline constexpr auto expenseColumns = withExpenseTable(ecoColumns);

// An expense with sum, quantity and price: an overhead, wages, and the base of materials and taxes.
class TExpensesItem : public TCustomExpensesItem {
public:
    explicit TExpensesItem(const RowClass &rowClass); // its columns end withExpenseTable

    // Of rows that are entered by norms
    virtual NormList *MasterList() { return nullptr; }
    virtual void settleNorms() { } // converts them to the settings that hold now; an evaluation begins with it
    virtual bool NormsInMoney() const { return true; }
    virtual void SetNormsInMoney(bool) { }
    // In facts: what the products sold hold of them, and of those below.
    virtual void CalcNormsValue(PeriodRange periods);

    Fixed GetSRValue(int period) const override;
    Fixed GetNRValue(int period) const override;
    Fixed GetCRValue(int period) const override;
    Fixed GetProductionValue(int period) const override;
    Fixed GetQuantityValue(int period) const override;
    void SetQuantityValue(int period, Fixed quantity);
    Fixed GetPriceValue(int period) const;
    Fixed GetSemiProductValue(int period) const override;

    void SetData(int period, int code, Fixed value) override;
    Kind GetValueKind(int code) const override;
    void SetDeleted(bool deleted) override;
    void LoadHeadFromStream(TagReader &reader) override;

protected:
    enum class Table { Sold, Output, OutputQuantity, WithSemiProducts };
    Fixed GetTableValue(Table row, int period) const { return valueOrZero(period, m_table + int(row)); }
    void SetTableValue(Table row, int period, Fixed value) { store(period, m_table + int(row), value); }

private:
    bool keepsOutputApart() const;
    bool hasReportedQuantity() const;
    double costCoefficient(int period) const;

    const int m_table; // its first column
};

// The second and third column of a total of costs hold its parts in the output and in the sales.
inline constexpr auto costTotalColumns = withColumns(oneValueColumns,
    {
        {.code = EcoCode::InOutput, .column = 1, .money = Money::Variant, .entered = false},
        {.code = EcoCode::ReportedSum, .column = 2, .money = Money::Variant, .entered = false},
    });

// The direct costs, the overheads or the full cost price of a plan of production.
class TSumCostItem : public TCustomExpensesItem {
public:
    using TCustomExpensesItem::TCustomExpensesItem;

    Fixed GetSRValue(int period) const override { return TVyrItem::GetData(period, EcoCode::ReportedSum); }
    Fixed GetProductionValue(int period) const override { return TVyrItem::GetData(period, EcoCode::InOutput); }
    Fixed GetData(int period, int code) const override;
};
