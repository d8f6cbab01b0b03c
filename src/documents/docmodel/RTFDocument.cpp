#include "RTFDocument.h"

#include "RTFExport.h"
#include "RTFParagraph.h"
#include "RTFPicture.h"
#include "RTFTable.h"

Page SectionItem::sectionPage() const { return section ? section->page() : Page(); }

Ref<IRTFSection> SectionItem::sectionRef() const { return Ref<IRTFSection>(section); }

TRTFDocument::TRTFDocument(
    TRTFExport *owner, const Shared<FontFormat> &font, const Shared<ParagraphFormat> &format, bool landscape) :
    Aligned(font, format), document(owner), m_landscape(landscape)
{
}

TRTFDocument::~TRTFDocument()
{
    for (const Ref<IRTFAlignment> &item : m_items)
        dynamic_cast<SectionItem &>(*item).section = nullptr;
}

Page TRTFDocument::page() const { return {document ? document->setup() : PageSetup(), m_landscape}; }

template<class Item> const Item *TRTFDocument::last() const
{
    for (auto item = m_items.rbegin(); item != m_items.rend(); ++item) {
        if (const auto *found = dynamic_cast<const Item *>(item->data()))
            return found;
    }
    return nullptr;
}

template<class Item> Ref<Item> TRTFDocument::add(const Item *model)
{
    const Ref<Item> item(model ? new Item(model->font(), model->format()) : new Item(font(), format()));
    item->section = this;
    m_items.emplace_back(item);
    return item;
}

Ref<IRTFParagraph> TRTFDocument::AddParagraph()
{
    return add(m_items.empty() ? nullptr : dynamic_cast<const TRTFParagraph *>(m_items.back().data()));
}

Ref<IRTFTable> TRTFDocument::AddTable()
{
    const Ref<TRTFTable> table = add(last<TRTFTable>());
    if (document)
        table->SetColsPerPart(document->columnsPerPart(m_landscape));
    return table;
}

Ref<IRTFPicture> TRTFDocument::AddPicture()
{
    const Ref<TRTFPicture> picture = add(last<TRTFPicture>());
    if (document) {
        picture->SetWidth(document->pictureSize().width());
        picture->SetHeight(document->pictureSize().height());
    }
    return picture;
}

Ref<IRTFParagraph> TRTFDocument::GetItem(int index) const
{
    return Ref<IRTFParagraph>(index < 0 || index >= GetItemCount()
            ? nullptr
            : dynamic_cast<IRTFParagraph *>(m_items[std::size_t(index)].data()));
}

Ref<IRTFPicture> TRTFDocument::GetPicture(int index) const
{
    return Ref<IRTFPicture>(index < 0 || index >= GetItemCount()
            ? nullptr
            : dynamic_cast<IRTFPicture *>(m_items[std::size_t(index)].data()));
}

void TRTFDocument::PutItem(int index, const Ref<IRTFParagraph> &item)
{
    auto *place = dynamic_cast<SectionItem *>(item.data());
    if (index < 0 || index >= GetItemCount() || !place || place->section) // it stands somewhere already
        return;
    dynamic_cast<SectionItem &>(*m_items[std::size_t(index)]).section = nullptr;
    m_items[std::size_t(index)] = item;
    place->section = this;
}

int TRTFDocument::GetIndex() const { return document ? document->indexOf(*this) : -1; }

Ref<IRTFExport> TRTFDocument::GetExport() const { return Ref<IRTFExport>(document); }
