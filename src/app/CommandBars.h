#pragma once

#include "Command.h"

#include <QList>

#include <functional>
#include <map>

class QAction;
class QMenu;
class QToolBar;

// The menus and the tool bar of the main window, made from the tables of commands.
class CommandBars {
public:
    explicit CommandBars(TMainPlanForm &form);

    void update(); // shows, names and enables each for the current variant
    void listRecentVariants();
    QMenu *menu(Menu menu) const { return m_menus.at(menu); }

private:
    using Run = std::function<void()>;
    QAction *make(
        const char *name, Menu menu, const QString &caption, const char16_t *button, const QKeySequence &keys, Run run);
    void add(const Command &command);
    void add(const ViewCommand &command);
    void add(const AnalysisCommand &command);
    void addProblems();

    TMainPlanForm &m_form;
    std::map<Menu, QMenu *> m_menus;
    QToolBar *m_bar;
    QMenu *m_recent = nullptr;
    struct Entry {
        QAction *action;
        std::function<bool()> shown, enabled;
    };
    std::vector<Entry> m_entries;
};
