#pragma once

#include "TableSpec.h"

#include <QWidget>

class QComboBox;
class QHBoxLayout;
class QToolButton;
class TPrimaryGridForm;

// The row of tools above a table: periods, what the description names, where Enter leads. They never take the focus.
class ViewBar final : public QWidget {
public:
    explicit ViewBar(TPrimaryGridForm &form);

    void update(); // after the description, the cursor or the period changed

private:
    QToolButton *addTool(QHBoxLayout &row, const QString &text, const QString &hint, const std::function<void()> &run);
    void updatePeriods();
    void updateButtons();
    void updateAfter();

    TPrimaryGridForm &m_form;
    std::vector<QToolButton *> m_steps;
    QComboBox *m_dates;
    QHBoxLayout *m_row;
    std::vector<std::pair<QToolButton *, int>> m_buttons; // with their places in the description
    std::vector<std::pair<QToolButton *, After>> m_after;
};
