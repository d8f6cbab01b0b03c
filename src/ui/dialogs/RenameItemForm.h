#pragma once

#include "widgets/Dialog.h"

// Asks for the name of a row, a new one or one that exists.
class TRenameItemForm final : public Dialog {
public:
    using Refusal = std::function<QString(const QString &name)>; // why the row can't have that name; empty: it can

    TRenameItemForm(const QString &caption, const QString &name, int longest, QWidget *parent, Refusal refusal = {});

    QString name() const { return m_name.trimmed(); }

protected:
    void updateControls() override;
    bool mayClose(bool confirmed) override;

private:
    QString m_name;
    const Refusal m_refusal;
    QWidget *m_edit;
};
