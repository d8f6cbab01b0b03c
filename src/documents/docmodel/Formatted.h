#pragma once

#include "Format.h"
#include "Page.h"
#include "ReadableText.h"

// The operations that an interface has from IRTFObject.
template<class Interface> class Formatted : public Interface {
public:
    explicit Formatted(const Shared<FontFormat> &font) : m_font(font) { }

    const Shared<FontFormat> &font() const { return m_font; }

    QString GetFontName() const override { return m_font->name; }
    void SetFontName(const QString &name) override { m_font.set(&FontFormat::name, readableText(name)); }
    int GetFontSize() const override { return m_font->size; }
    void SetFontSize(int points) override { m_font.set(&FontFormat::size, points); }
    quint32 GetColor() const override { return m_font->color; }
    void SetColor(quint32 color) override { m_font.set(&FontFormat::color, color); }
    bool GetBold() const override { return m_font->bold; }
    void SetBold(bool on) override { m_font.set(&FontFormat::bold, on); }
    bool GetItalic() const override { return m_font->italic; }
    void SetItalic(bool on) override { m_font.set(&FontFormat::italic, on); }
    bool GetUnderline() const override { return m_font->underline; }
    void SetUnderline(bool on) override { m_font.set(&FontFormat::underline, on); }

private:
    Shared<FontFormat> m_font;
};

// Those of IRTFAlignment too. An object that belongs to no document stands on an ordinary page.
template<class Interface> class Aligned : public Formatted<Interface> {
public:
    Aligned(const Shared<FontFormat> &font, const Shared<ParagraphFormat> &format) :
        Formatted<Interface>(font), m_format(format)
    {
    }

    virtual Page page() const = 0;
    const Shared<ParagraphFormat> &format() const { return m_format; }

    IRTFAlignment::Alignment GetAlignment() const override { return m_format->alignment; }
    void SetAlignment(IRTFAlignment::Alignment alignment) override
    {
        m_format.set(&ParagraphFormat::alignment, knownOr(IRTFAlignment::Left, alignment, IRTFAlignment::Centre));
    }
    double GetLeftIndent() const override { return length(&ParagraphFormat::leftIndent); }
    void SetLeftIndent(double length) override { setLength(&ParagraphFormat::leftIndent, length); }
    double GetRightIndent() const override { return length(&ParagraphFormat::rightIndent); }
    void SetRightIndent(double length) override { setLength(&ParagraphFormat::rightIndent, length); }
    double GetFirstIndent() const override { return length(&ParagraphFormat::firstIndent); }
    void SetFirstIndent(double length) override { setLength(&ParagraphFormat::firstIndent, length); }
    IRTFAlignment::Unit GetMeasureUnit() const override { return page().setup.unit; }
    double GetTextWidth() const override
    {
        const Page p = page();
        return fromTwips(p.width() - p.setup.leftMargin - p.setup.rightMargin - p.setup.gutter - m_format->leftIndent
                - m_format->rightIndent,
            p.setup.unit);
    }
    double GetTextHeight() const override
    {
        const Page p = page();
        return fromTwips(p.height() - p.setup.topMargin - p.setup.bottomMargin, p.setup.unit);
    }

protected:
    double length(int ParagraphFormat::*member) const
    {
        return fromTwips(m_format.constData()->*member, GetMeasureUnit());
    }
    void setLength(int ParagraphFormat::*member, double length)
    {
        m_format.set(member, toTwips(length, GetMeasureUnit()));
    }

    Shared<ParagraphFormat> m_format;
};
