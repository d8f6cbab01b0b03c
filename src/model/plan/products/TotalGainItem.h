#pragma once

#include "model/economy/revenue/ProductItems.h"

// The total of all planned products, and the root of their tree.
class TTotalGainItem final : public TCustomProductItem, public OptionUser {
public:
    static const RowClass Class;

    using TCustomProductItem::TCustomProductItem;

    Fixed GetNDSRate() const override; // the general rate, which a new product is offered
    bool needsOption(char letter) const override;
    void SetEcoFlags(EcoSet flags, bool include) override;

    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override;
    Kind GetValueKind(int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

protected:
    void sumUp(PeriodRange periods) override;
};
