#pragma once

#include "IRTFObject.h"

// A run: a piece of text in one font. A line feed in it breaks the line, a form feed the page.
// The old codes 19, 20 and 21 become the no-break space, the no-break hyphen and the soft hyphen.
class IRTFText : public IRTFObject {
public:
    virtual QString GetText() const = 0;
    virtual void SetText(const QString &text) = 0;
    virtual void AppendText(const QString &text) = 0;

    void AddTab() { AddTabs(1); }
    void AddTabs(int count) { AppendText(QString(qMax(count, 1), u'\t')); }
    void AddLineBreak() { AppendText(QStringLiteral("\n")); }
    void AddNonBreakingSpace() { AppendText(QStringLiteral("\u00a0")); }
    void AddEmDash() { AppendText(QStringLiteral("—")); }
    void AddEnDash() { AppendText(QStringLiteral("–")); }
    void AddNonBreakingHyphen() { AppendText(QStringLiteral("\u2011")); }
    void AddOptionalHyphen() { AppendText(QStringLiteral("\u00ad")); }
    void AddCopySign() { AppendText(QStringLiteral("©")); }
    void AddRegistered() { AppendText(QStringLiteral("®")); }
    void AddTrademark() { AppendText(QStringLiteral("™")); }

protected:
    ObjectKind objectKind() const override { return ObjectKind::Text; }
};
