#pragma once

#include "widgets/Dialog.h"

#include "model/rows/PeriodRange.h"

class QComboBox;
class TDateManager;

// Asks for the period and column into which a column is copied.
class TExpDestDlg : public Dialog {
public:
    struct Place {
        int period = 0, column = 0;
        bool operator==(const Place &) const = default;
    };
    using Columns = std::function<QStringList(int period)>; // with one column there is none to choose

    TExpDestDlg(Place source, PeriodRange periods, const TDateManager &dates, Columns columns, QWidget *parent,
        int step = 1); // between the periods on offer

    Place target() const { return m_target; }

protected:
    void updateControls() override;

private:
    QList<Fields::Option> columnsOf(int period) const;

    const Place m_source;
    Place m_target;
    const Columns m_columns;
    QComboBox *m_column = nullptr;
};
