#pragma once

#include "model/objects/GlbFamily.h"

#include <span>

// The global families that say nothing but which rows the families of plans have. They differ by name and number alone.
class TGlbRowsFamily final : public TGlbFamily {
public:
    struct Kind {
        const char *className;
        int number;
    };
    static std::span<const Kind> kinds();

    explicit TGlbRowsFamily(const Kind &kind) : TGlbFamily(kind.number), m_kind(kind) { }
    const char *className() const override { return m_kind.className; }

private:
    const Kind &m_kind;
};

void registerGlobalFamilies();
