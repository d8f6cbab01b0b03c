#pragma once

#include "VariantLists.h"

#include <QDate>

class QSpinBox;

// Edits one period: the month or quarter, and the year.
class PeriodEdit : public QWidget {
    Q_OBJECT

public:
    explicit PeriodEdit(VariantLists::Case grammar);

    void show(PeriodKind kind, QDate start, int firstYear);

Q_SIGNALS:
    void edited(QDate start);

private:
    void report();

    const VariantLists::Case m_case;
    PeriodKind m_kind = PeriodKind::None;
    QComboBox *m_period;
    QSpinBox *m_year;
};
