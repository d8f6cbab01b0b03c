#pragma once

#include "MaterialCodes.h"
#include "NormedExpense.h"

// The columns with which bought materials and their totals begin.
namespace MaterialColumn {
enum Column : int { BoughtSum = 3, BoughtQuantity, BoughtPrice, StockSum, StockQuantity };
}

inline constexpr auto usedMaterialColumns = withColumns(
    ecoColumns, {sumColumn(Material::UsedSum, EcoColumn::Sum), priceColumn(Material::UsedPrice, EcoColumn::Price)});

inline constexpr auto materialColumns = withColumns(usedMaterialColumns,
    {
        sumColumn(Material::BoughtSum, MaterialColumn::BoughtSum),
        quantityColumn(Material::BoughtQuantity, MaterialColumn::BoughtQuantity),
        priceColumn(Material::BoughtPrice, MaterialColumn::BoughtPrice, 0), // period 0: of the opening stock
        sumColumn(Material::StockSum, MaterialColumn::StockSum, 0),
        quantityColumn(Material::StockQuantity, MaterialColumn::StockQuantity, 0),
    });

// A material or a group of materials: an expense that is also bought, stocked and sold.
// A group adds up every column that its class and the rows below have under the same code.
class TCustomMatExpensesItem : public TExpensesItem {
public:
    using TExpensesItem::TExpensesItem;

    bool NormsInMoney() const override; // else they are quantities
    bool IsQuantityFixed() const override;
    bool IsCompatible(const TVyrItem &other) const; // their costs are entered in the same way
    virtual Fixed GetRestPriceValue(int period) const;

    Fixed GetData(int period, int code) const override;
    Kind GetValueKind(int code) const override;
    std::optional<Param> GetParam(int question, int code = 0, int viewKind = 0) const override;

protected:
    bool countsInUnits() const override { return true; }
    void sumUp(PeriodRange periods) override;
    virtual int codeInSum(const TVyrItem & /*below*/, int code) const { return code; } // its own; NotSummed: none
    static constexpr int NotSummed = -1;

    Fixed ofCode(int period, int code) const { return TVyrItem::GetData(period, code); } // as its column has it
    Fixed customsPayments(int period) const;
    void put(int period, int column, Fixed number) // for evaluations, in which most values stay as they are
    {
        if (value(period, column) != number)
            store(period, column, number);
    }
    // Files that more was used than there was; `rest` is negative. Money for rows kept in money, else quantities.
    using Shortage = ProblemWith<QString, QString, Fixed, QString, Fixed, QString, Fixed, QString>;
    void reportShortage(Shortage problem, int period, Fixed used, Fixed rest);

private:
    void averagePrices(PeriodRange periods);
    Fixed shownPurchases(int period, int code) const;
};

// A material that products use by norms, or that is entered as a whole.
class TMaterialExpensesItem : public NormedExpense<TCustomMatExpensesItem> {
public:
    using NormedExpense::NormedExpense;

    // Of a fact variant: takes the quantity, or the sum, from the norms. The others follow as after an edit.
    void EvaluateFromNorms(PeriodRange periods);

    virtual Fixed openingPrice() const; // what one unit in the opening balance of a product has cost

    Fixed GetData(int period, int code) const override;
    Fixed GetNRValue(int period) const override;
    void SetNewUnitValue(int unit, double factor) override;

protected:
    void takeUseFromNorms(PeriodRange periods); // of a plan: the quantity or the sum alone
};
