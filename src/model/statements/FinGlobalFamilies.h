#pragma once

#include "FinGlobalInpItem.h"

#include "model/families/GlbFamily.h"

// The rows of all statements. Its groups are the sections from which the families of a variant take their rows.
class TFinGlobalFamily : public TGlbFamily {
public:
    using TGlbFamily::TGlbFamily;

    void LoadTailFromStream(TagReader &reader) override;

protected:
    bool accepts(const TVyrObject &child) const override { return dynamic_cast<const TFinGlobalInpItem *>(&child); }
};

// Statements that are entered.
class TFinGlobalInpFamily final : public TFinGlobalFamily {
public:
    static constexpr const char *ClassName = "TFinGlobalInpFamily";
    static constexpr int Number = Family::GlobalStatementInput;

    TFinGlobalInpFamily() : TFinGlobalFamily(Number) { }
    const char *className() const override { return ClassName; }

    void LoadTailFromStream(TagReader &reader) override; // refuses totals that are their own parts

    // The row of that name below `parent`. All open variants share it; it is not stored with the family.
    TFinGlobalInpItem &GetNewGlobalUserInpItem(TFinGlobalInpItem &parent, const QString &name);
};

// Statements that the program works out.
class TFinGlobalOutFamily final : public TFinGlobalFamily {
public:
    static constexpr const char *ClassName = "TFinGlobalOutFamily";
    static constexpr int Number = Family::GlobalStatementOutput;

    TFinGlobalOutFamily() : TFinGlobalFamily(Number) { }
    const char *className() const override { return ClassName; }
};
