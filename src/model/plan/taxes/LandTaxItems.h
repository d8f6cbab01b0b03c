#pragma once

#include "TaxItems.h"

// The land tax of all plots. Its rate is that of the plots that have none of their own.
class TLandTaxItem final : public TTaxesItem {
public:
    static constexpr const char *ClassName = "TLandTaxItem";
    using TTaxesItem::TTaxesItem;

    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override;

protected:
    void stored(int, int) override { } // its sum is that of the plots
};

// The land tax of one plot, which is the fixed asset with the same numbers. The plot makes this row and ends it.
class TOneLandTaxItem final : public TCustomEcoItem {
public:
    static constexpr const char *ClassName = "TOneLandTaxItem";
    using TCustomEcoItem::TCustomEcoItem;

    QString GetName() const override;
    void Init() override; // a new row goes under the total and takes its rates
    void evaluate(PeriodRange periods) override;

    void SetData(int period, int code, Fixed value) override; // a base holds for its year
    Kind GetValueKind(int code) const override { return taxValueKind(*this, code); }
    bool CanStoreValue(int period, int code) const override;
    bool isTyped(int period, int column) const override;

protected:
    void stored(int, int) override { } // the tax depends on the whole year, so only an evaluation can tell it

private:
    const TVyrItem *plot() const;
    bool isOwnedIn(int period) const;
};

void registerLandTaxItems();
