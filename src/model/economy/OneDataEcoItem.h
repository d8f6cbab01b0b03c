#pragma once

#include "CustomEcoItem.h"

// An economic row with a sum alone. As a total it adds up what the rows below report.
class TOneDataEcoItem : public TCustomEcoItem {
public:
    using TCustomEcoItem::TCustomEcoItem;

protected:
    void sumUp(PeriodRange periods) override;
    virtual int summedCode() const { return EcoCode::ReportedSum; }
};

// Revenue of an enterprise that sells neither products nor services nor goods.
class TSimpleGainItem : public TOneDataEcoItem {
public:
    using TOneDataEcoItem::TOneDataEcoItem;

    bool CanInsertChild() const override { return GetLevel() < DeepestLevel; }

protected:
    int summedCode() const override { return EcoCode::Sum; }

private:
    static constexpr int DeepestLevel = 3;
};

// A cost with a sum alone, of enterprises that make no products.
class TOneDataCostItem : public TOneDataEcoItem {
public:
    using TOneDataEcoItem::TOneDataEcoItem;

    Entry GetInTotal() const override;
    Fixed GetData(int period, int code) const override;
    void SetEcoFlags(EcoSet flags, bool include) override;
    void LoadHeadFromStream(TagReader &reader) override;

protected:
    int summedCode() const override { return EcoCode::Sum; }
};
