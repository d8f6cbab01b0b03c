#pragma once

#include "TreeFamily.h"

// A family that every variant shares: it gives rows to the variants' own families and holds no values.
class TGlbFamily : public TTreeFamily {
public:
    explicit TGlbFamily(int familyNo) : TTreeFamily(familyNo, 0) { }

    void Evaluate(int, int) override { }
};
