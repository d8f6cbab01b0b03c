#pragma once

#include "TableSpec.h"

#include <QToolBar>

class QLabel;
class THFNavigator;
class TPrimaryGridForm;

// The row of tools above a table: periods, what the description names, where Enter leads, the unit of money. They never
// take the focus. What a narrow window has no room for stands in a menu at the end.
class ViewBar final : public QToolBar {
public:
    explicit ViewBar(TPrimaryGridForm &form);

    QLabel *moneyUnit() const { return m_unit; } // the window puts it beside the tools, where it never gives way
    void describe(); // after the table was described anew
    void update(); // after the cursor has moved
    void offerIn(QMenu &menu); // its tools, for the keys

private:
    QAction *addTool(const QString &text, const QString &hint, std::function<void(TPrimaryGridForm &)> run,
        QAction *before = nullptr);
    QAction *addGap(int width, QAction *before = nullptr);
    void listPeriods();
    void listButtons();

    TPrimaryGridForm &m_form;
    THFNavigator *m_periods;
    QAction *m_periodTools, *m_space; // behind the buttons
    QLabel *m_unit;
    std::vector<QAction *> m_buttons; // as the description names them
    std::vector<std::pair<QAction *, After>> m_after;
};
