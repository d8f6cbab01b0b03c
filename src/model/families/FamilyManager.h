#pragma once

#include "GlbFamily.h"

#include <functional>

// Holds the families that all variants share.
class TFamilyManager final : public TVyrHostObject {
public:
    static constexpr const char *ClassName = "TFamilyManager";

    const char *className() const override { return ClassName; }

    TGlbFamily *family(int number) const;
    int GetItemCount() const; // the rows of all families; an empty family counts as one
    TVyrItem *SearchObject(int family, int group, int ident) const;

    std::function<void()> onFamilyJoined; // before its rows are read
    void childJoined(TVyrObject &) override;

protected:
    bool accepts(const TVyrObject &child) const override { return dynamic_cast<const TGlbFamily *>(&child); }
};
