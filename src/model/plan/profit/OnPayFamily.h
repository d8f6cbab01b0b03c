#pragma once

#include "model/families/Family.h"

// Revenue, costs and profit by payment rather than by shipment. Plans always count by shipment, so its rows
// stay empty, and files hold nothing of them.
class TOnPayFamily final : public TFamily {
public:
    static constexpr const char *ClassName = "TOnPayFamily";

    TOnPayFamily() : TFamily(Family::RevenueByPayment) { }

    const char *className() const override { return ClassName; }
    void Parse() override;
    void Evaluate(int, int) override { }
    void CloneTo(TFamily &) const override { }

    void LoadTailFromStream(TagReader &) override { }
    void SaveTailToStream(TagWriter &) const override { }
};
