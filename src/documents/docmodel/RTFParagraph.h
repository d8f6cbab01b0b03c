#pragma once

#include "RTFText.h"
#include "SectionItem.h"

#include "documents/IRTFParagraph.h"

#include <vector>

// The operations that paragraphs, cells and tables have from IRTFParagraph.
template<class Interface> class ParagraphOf : public Aligned<Interface> {
public:
    using Aligned<Interface>::Aligned;

    Ref<IRTFText> AddText() override
    {
        m_runs.emplace_back(new TRTFText(m_runs.empty() ? this->font() : m_runs.back()->font()));
        return m_runs.back();
    }
    int GetTextCount() const override { return int(m_runs.size()); }
    Ref<IRTFText> GetText(int index) const override
    {
        return has(index) ? Ref<IRTFText>(m_runs[std::size_t(index)]) : Ref<IRTFText>();
    }
    void PutText(int index, const Ref<IRTFText> &text) override
    {
        if (has(index) && text)
            m_runs[std::size_t(index)].reset(static_cast<TRTFText *>(text.data()));
    }
    void AddTabs(int count) override
    {
        if (!m_runs.empty())
            m_runs.back()->AddTabs(count);
    }
    void AddLineBreak() override
    {
        if (!m_runs.empty())
            m_runs.back()->AddLineBreak();
    }

    double GetSpaceBefore() const override { return this->length(&ParagraphFormat::spaceBefore); }
    void SetSpaceBefore(double length) override { this->setLength(&ParagraphFormat::spaceBefore, length); }
    double GetSpaceAfter() const override { return this->length(&ParagraphFormat::spaceAfter); }
    void SetSpaceAfter(double length) override { this->setLength(&ParagraphFormat::spaceAfter, length); }
    bool GetKeepNext() const override { return this->m_format->keepNext; }
    void SetKeepNext(bool on) override { this->m_format.set(&ParagraphFormat::keepNext, on); }
    bool GetKeepLines() const override { return this->m_format->keepLines; }
    void SetKeepLines(bool on) override { this->m_format.set(&ParagraphFormat::keepLines, on); }

    bool GetInContents() const override { return false; }
    void SetInContents(bool) override { }
    bool GetContentsHere() const override { return false; }
    void SetContentsHere(bool) override { }

private:
    bool has(int index) const { return index >= 0 && std::size_t(index) < m_runs.size(); }

    std::vector<Ref<TRTFText>> m_runs;
};

class TRTFParagraph final : public ItemOf<ParagraphOf<IRTFParagraph>> {
public:
    using ItemOf::ItemOf;

    bool GetInContents() const override { return m_inContents; }
    void SetInContents(bool on) override { m_inContents = on; }
    bool GetContentsHere() const override { return m_contentsHere; }
    void SetContentsHere(bool on) override { m_contentsHere = on; }
    Ref<IRTFTable> AsTable() const override { return {}; }

private:
    bool m_inContents = false, m_contentsHere = false;
};
