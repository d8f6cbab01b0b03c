#pragma once

#include "widgets/Dialog.h"

class QComboBox;
class TFinLocalInpItem;

// Asks for the name of a row below `parent`: a new one, or one that the form foresees or another variant has.
class TAddUserStDlg : public Dialog {
public:
    TAddUserStDlg(const TFinLocalInpItem &parent, int period, QWidget *window);

    QString name() const;

protected:
    bool mayClose(bool confirmed) override;

private:
    const TFinLocalInpItem &m_parent;
    const int m_period;
    QComboBox *m_name;
};

// Why a row below `parent` can't have that name; empty: it can.
QString refusalOfRowName(const TFinLocalInpItem &parent, int period, const QString &name);
