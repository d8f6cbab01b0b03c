#pragma once

#include "Formatted.h"

#include "documents/IRTFSection.h"

#include <vector>

class TRTFExport;

// A section of a document.
class TRTFDocument final : public Aligned<IRTFSection> {
public:
    TRTFDocument(
        TRTFExport *document, const Shared<FontFormat> &font, const Shared<ParagraphFormat> &format, bool landscape);
    ~TRTFDocument() override;

    Page page() const override;
    QString GetCaption() const override { return m_caption; }
    void SetCaption(const QString &text) override { m_caption = readableText(text); }
    bool GetLandscape() const override { return m_landscape; }
    void SetLandscape(bool on) override { m_landscape = on; }

    Ref<IRTFParagraph> AddParagraph() override;
    Ref<IRTFTable> AddTable() override;
    Ref<IRTFPicture> AddPicture() override;

    int GetItemCount() const override { return int(m_items.size()); }
    Ref<IRTFParagraph> GetItem(int index) const override;
    Ref<IRTFPicture> GetPicture(int index) const override;
    void PutItem(int index, const Ref<IRTFParagraph> &item) override;

    int GetIndex() const override;
    Ref<IRTFExport> GetExport() const override;

    TRTFExport *document;

private:
    template<class Item> const Item *last() const;
    template<class Item> Ref<Item> add(const Item *model);

    std::vector<Ref<IRTFAlignment>> m_items;
    QString m_caption;
    bool m_landscape;
};
