#pragma once

#include "grid/GridCore.h"

#include <QWidget>

class QComboBox;
class QToolButton;

// Four buttons for stepping through periods, plus a list where a window shows one period at a time. It only emits
// signals.
class THFNavigator final : public QWidget {
    Q_OBJECT

public:
    THFNavigator();

    void setPeriods(const QStringList &captions, int current); // none: no list
    void enable(bool back, bool on);

Q_SIGNALS:
    void stepped(GridStep step);
    void chosen(int index);

private:
    QToolButton *addButton(const QString &text, const QString &hint, GridStep step);

    QToolButton *m_first, *m_previous, *m_next, *m_last;
    QComboBox *m_periods;
};
