#pragma once

#include "widgets/Dialog.h"

// Asks which unused row to add below `parent`.
class TAddFixedUserStDlg : public Dialog {
public:
    TAddFixedUserStDlg(const QString &parent, const QList<Fields::Option> &rows, QWidget *window);

    int row() const { return m_row; }

private:
    int m_row;
};
