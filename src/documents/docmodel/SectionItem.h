#pragma once

#include "Page.h"

#include "documents/IRTFSection.h"

class TRTFDocument;

// A paragraph, table or picture of a section. It may outlive the section while it is referenced.
struct SectionItem {
    TRTFDocument *section = nullptr;

protected:
    Page sectionPage() const;
    Ref<IRTFSection> sectionRef() const;
};

template<class Base> class ItemOf : public Base, public SectionItem {
public:
    using Base::Base;

    Page page() const override { return sectionPage(); }
    Ref<IRTFSection> GetSection() const override { return sectionRef(); }
};
