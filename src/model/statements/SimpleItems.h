#pragma once

#include "MasteredItem.h"

#include "model/rows/DescItem.h"

// Evaluates the rows below a total, then adds up what they answer as code 0. Rows marked as deductions are subtracted,
// unless the total says otherwise.
void OneTotalEvaluate(TVyrItem &total, PeriodRange periods);

// One value a period, under code 0. With rows below, it is their sum.
class TSimpleItem : public TMasteredItem {
public:
    using TMasteredItem::TMasteredItem;

    Fixed GetSValue(int period) const { return GetData(period, 0); }
    void SetSValue(int period, Fixed value) { SetData(period, 0, value); }
    void evaluate(PeriodRange periods) override;
};

// The same with a name of its own.
class TOneDataItem : public TDescItem {
public:
    using TDescItem::TDescItem;

    Fixed GetSValue(int period) const { return GetData(period, 0); }
    void SetSValue(int period, Fixed value) { SetData(period, 0, value); }
    void evaluate(PeriodRange periods) override;
};

// Two values a period, codes 0 and 1, which no file keeps.
class TStorageItem : public TDescItem {
public:
    using TDescItem::TDescItem;

    bool IsStored() const override { return false; }
    Fixed GetSValue(int period, int code = 0) const { return GetData(period, code); }
    void SetSValue(int period, Fixed value, int code = 0) { SetData(period, code, value); }
};

void registerSimpleItems();
