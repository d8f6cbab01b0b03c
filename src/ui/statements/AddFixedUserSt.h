#pragma once

#include "widgets/Dialog.h"

// Asks which of the rows that are not in use joins those of `parent`.
class TAddFixedUserStDlg : public Dialog {
public:
    TAddFixedUserStDlg(const QString &parent, const QList<Fields::Option> &rows, QWidget *window);

    int row() const { return m_row; }

private:
    int m_row;
};
