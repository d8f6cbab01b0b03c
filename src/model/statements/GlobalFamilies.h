#pragma once

#include "model/families/GlbFamily.h"

#include <span>

// Global families that only list the rows of a variant's family. They differ in name and number alone.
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
