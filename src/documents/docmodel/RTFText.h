#pragma once

#include "Formatted.h"

#include "documents/IRTFText.h"

class TRTFText final : public Formatted<IRTFText> {
public:
    using Formatted::Formatted;

    QString GetText() const override { return m_text; }
    void SetText(const QString &text) override { m_text = readableText(text); }
    void AppendText(const QString &text) override { m_text += readableText(text); }

private:
    QString m_text;
};
