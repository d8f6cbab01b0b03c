#pragma once

#include "TableSpec.h"

#include <QWidget>

class QHBoxLayout;
class QToolButton;
class THFNavigator;
class TPrimaryGridForm;

// The row of tools above a table: periods, what the description names, where Enter leads. They never take the focus.
class ViewBar final : public QWidget {
public:
    explicit ViewBar(TPrimaryGridForm &form);

    void describe(); // after the table was described anew
    void update();   // after the cursor has moved

private:
    QToolButton *addTool(QHBoxLayout &row, const QString &text, const QString &hint, const std::function<void()> &run);
    void listPeriods();
    void listButtons();

    TPrimaryGridForm &m_form;
    THFNavigator *m_periods;
    QHBoxLayout *m_row;
    std::vector<QToolButton *> m_buttons; // as the description names them
    std::vector<std::pair<QToolButton *, After>> m_after;
};
