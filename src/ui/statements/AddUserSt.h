#pragma once

#include "widgets/Dialog.h"

class QComboBox;
class TFinLocalInpItem;

// Asks for the name of a row below one of the lines: a new one, or one that the form foresees or another variant has.
class TAddUserStDlg : public Dialog {
public:
    TAddUserStDlg(std::vector<TFinLocalInpItem *> lines, int period, QWidget *window);

    TFinLocalInpItem &line() const { return *m_lines[std::size_t(m_line)]; }
    QString name() const;

protected:
    void updateControls() override;
    bool mayClose(bool confirmed) override;

private:
    const std::vector<TFinLocalInpItem *> m_lines; // the proposed one first
    const int m_period;
    int m_line = 0, m_namesOf = -1; // whose names are on offer
    QComboBox *m_name;
};

// Why a row below `parent` can't have that name; empty: it can.
QString refusalOfRowName(const TFinLocalInpItem &parent, int period, const QString &name);
