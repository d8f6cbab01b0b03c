#pragma once

#include "widgets/Dialog.h"

// Asks for a row's new name.
class TRenameItemForm : public Dialog {
public:
    TRenameItemForm(const QString &name, QWidget *parent);

    QString name() const { return m_name.trimmed(); }

protected:
    void updateControls() override;

private:
    QString m_name;
};
