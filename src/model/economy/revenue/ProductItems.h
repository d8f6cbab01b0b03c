#pragma once

#include "GainItem.h"
#include "ProductCode.h"

#include "model/economy/Stock.h"

// A product or a group of products: beside its sales it has an output and a stock.
class TCustomProductItem : public TGainItem {
public:
    using TGainItem::TGainItem;

    Fixed GetPNValue(int period) const { return valueOrZero(period, ProductColumn::Produced); }
    Fixed GetQValue(int period) const { return valueOrZero(period, ProductColumn::Stock); }
    Fixed GetQSValue(int period) const { return valueOrZero(period, ProductColumn::StockValue); }
    Fixed GetProductionCostValue(int period) const { return valueOrZero(period, ProductColumn::OutputCost); }
    Fixed GetPNSValue(int period) const; // the output at the price of sale
    virtual double GetRSValue(int /*period*/) const { return 0; } // the cost of one unit sold

    bool KeepsRests() const; // each stock follows from the one before; else stocks are entered, and checked

    Fixed GetData(int period, int code) const override;
    Kind GetValueKind(int code) const override;
    bool CanStoreValue(int period, int code) const override;
    Fixed GetIntervalValue(int code, int from, int to) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

protected:
    void sumUp(PeriodRange periods) override;

private:
    Fixed shownStock(int period) const;
};

// A row below the total of all products. A single product carries its stock from period to period.
class TProductItem : public TCustomProductItem {
public:
    using TCustomProductItem::TCustomProductItem;

    void evaluate(PeriodRange periods) override;
    void RecalcRests(PeriodRange periods); // of a single product; files the problems of those periods anew
    void CheckRest(int period, StockAt told); // those of one period; its stock stays as it is
    void RecalcStocks(int from) override;

    // The cost price in a class with costedProductColumns: codes from ProductCode::BaseShare on. Fixed ones go by code.
    double GetCostShare(int period, int code) const;
    void SetCostShare(int period, int code, double value);
    double GetRSValue(int period) const override { return GetCostShare(period, ProductCode::UnitCostOfSales); }

    Fixed GetData(int period, int code) const override;
    void SetNewUnitValue(int unit, double factor) override;

protected:
    virtual Fixed leftTheStock(int period) const { return GetNValue(period); }
    virtual void checkMovements(PeriodRange periods);
    Fixed GetClosingStock(int period) const; // of a single product
    Fixed expectedStock(int period) const { return GetQValue(period - 1) + GetPNValue(period) - leftTheStock(period); }
};
