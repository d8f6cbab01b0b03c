#include "RTFExport.h"

#include <algorithm>

TRTFExport::TRTFExport(int columnsPerLandscapePart, Writer writer, QSize pictureSize) :
    Aligned({}, {}),
    m_columnsPerLandscapePart(columnsPerLandscapePart),
    m_writer(std::move(writer)),
    m_pictureSize(pictureSize)
{
}

TRTFExport::~TRTFExport()
{
    for (const Ref<TRTFDocument> &section : m_sections)
        section->document = nullptr;
}

int TRTFExport::indexOf(const TRTFDocument &section) const
{
    const auto isSection = [&](const Ref<TRTFDocument> &own) { return own.data() == &section; };
    return int(std::find_if(m_sections.begin(), m_sections.end(), isSection) - m_sections.begin());
}

Ref<IRTFSection> TRTFExport::AddSection()
{
    const TRTFDocument *last = m_sections.empty() ? nullptr : m_sections.back().data();
    m_sections.emplace_back(last ? new TRTFDocument(this, last->font(), last->format(), last->GetLandscape())
                                 : new TRTFDocument(this, font(), format(), m_landscape));
    return m_sections.back();
}

Ref<IRTFSection> TRTFExport::GetSection(int index) const
{
    return index < 0 || index >= GetSectionCount() ? Ref<IRTFSection>()
                                                   : Ref<IRTFSection>(m_sections[std::size_t(index)]);
}

void TRTFExport::PutSection(int index, const Ref<IRTFSection> &section)
{
    auto *own = static_cast<TRTFDocument *>(section.data());
    if (index < 0 || index >= GetSectionCount() || !own || own->document) // it stands somewhere already
        return;
    m_sections[std::size_t(index)]->document = nullptr;
    m_sections[std::size_t(index)].reset(own);
    own->document = this;
}
