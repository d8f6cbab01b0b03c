#pragma once

#include "grid/GridCore.h"

#include <QWidget>

class QComboBox;
class QToolButton;
class THFDrawGrid;

// Four buttons that lead through the periods of a grid.
// Periods that stand side by side: the cursor moves and keeps its column. A window that shows one at a time lists them here, and hears which one is wanted.
class THFNavigator final : public QWidget {
    Q_OBJECT

public:
    explicit THFNavigator(THFDrawGrid &grid);

    void setPeriods(const QStringList &captions, int current);
    void setPeriod(int period);
    int period() const { return m_period; }

Q_SIGNALS:
    void periodChosen(int period); // also by an arrow key at the grid's edge

private:
    QToolButton *addButton(const QString &text, const QString &hint, GridStep step);
    void go(GridStep step);
    void choose(int period);
    void updateButtons();

    THFDrawGrid &m_grid;
    QToolButton *m_first, *m_previous, *m_next, *m_last;
    QComboBox *m_periods;
    int m_period = -1;
};
