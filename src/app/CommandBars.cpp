#include "CommandBars.h"

#include "MainPlanForm.h"

#include "model/session/Problems.h"
#include "model/session/ProjectManager.h"
#include "model/session/ViewKinds.h"
#include "widgets/MsgUtils.h"

#include <QAction>
#include <QApplication>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenu>
#include <QMenuBar>
#include <QTimer>
#include <QToolBar>

using namespace Qt::StringLiterals;

namespace {

constexpr struct {
    Menu menu;
    const char16_t *caption;
} menus[] = {
    {Menu::Variant, u"&Вариант"},
    {Menu::Statements, u"&Отчетность"},
    {Menu::Economy, u"&Экономика"},
    {Menu::Opening, u"&Начало планирования"},
    {Menu::Plan, u"&План"},
    {Menu::Guides, u"Сп&равочники"},
    {Menu::Settings, u"На&стройка"},
    {Menu::Windows, u"О&кна"},
    {Menu::Help, u"Справк&а"},
};

// When a menu is left with Escape and another is opened by its letter, Qt forgets where the focus came from, and no key
// would reach the table any more.
class MainMenuBar final : public QMenuBar {
protected:
    bool event(QEvent *event) override
    {
        if (event->type() == QEvent::FocusIn || event->type() == QEvent::KeyPress)
            QTimer::singleShot(0, this, &MainMenuBar::giveFocusBackIfIdle);
        return QMenuBar::event(event);
    }

private:
    void giveFocusBackIfIdle()
    {
        if (!hasFocus() || activeAction() || QApplication::activePopupWidget())
            return;
        if (const QMdiSubWindow *front = window()->findChild<QMdiArea *>()->currentSubWindow())
            front->widget()->setFocus();
    }
};

} // namespace

CommandBars::CommandBars(TMainPlanForm &form) : m_form(form), m_bar(new QToolBar(u"Команды"_s))
{
    form.setMenuBar(new MainMenuBar);
    for (const auto &[id, caption] : menus)
        m_menus[id] = form.menuBar()->addMenu(QString::fromUtf16(caption));
    m_bar->setObjectName(u"commands"_s); // by which its place is kept
    m_bar->setToolButtonStyle(Qt::ToolButtonTextOnly);
    form.addToolBar(m_bar);
    for (const Command &command : programCommands())
        add(command);
    m_entries.push_back({m_bar->addSeparator(), [&form] { return form.manager().Count() > 0; }, [] { return true; }});
    for (const ViewCommand &command : viewCommands())
        add(command);
    for (const AnalysisCommand &command : analysisCommands())
        add(command);
    addProblems();

    m_recent = new QMenu(u"&Недавние варианты"_s, &form);
    m_menus[Menu::Variant]->insertMenu(form.findChild<QAction *>(u"actSave"_s), m_recent);
    listRecentVariants();
}

void CommandBars::listRecentVariants()
{
    m_recent->clear();
    for (const TProjectManager::TRecentProject &recent : m_form.manager().RecentProjects())
        m_recent->addAction(u"%1: %2"_s.arg(recent.entName, recent.prjName).replace(u'&', u"&&"_s), &m_form,
            [this, number = recent.varNum] { m_form.run([&] { m_form.manager().OpenVariant(number); }); });
    m_recent->menuAction()->setVisible(!m_recent->isEmpty());
}

QAction *CommandBars::make(
    const char *name, Menu menu, const QString &caption, const char16_t *button, const QKeySequence &keys, Run run)
{
    auto *action = new QAction(caption, &m_form);
    QObject::connect(action, &QAction::triggered, &m_form, [this, run = std::move(run)] { m_form.run(run); });
    action->setObjectName(QLatin1String(name));
    action->setShortcut(keys);
    if (menu != Menu::None)
        m_menus[menu]->addAction(action);
    if (button) {
        const QString hint = QString(caption).remove(u'&');
        action->setIconText(QString::fromUtf16(button));
        action->setToolTip(keys.isEmpty() ? hint : u"%1 (%2)"_s.arg(hint, keys.toString(QKeySequence::NativeText)));
        m_bar->addAction(action);
    }
    return action;
}

void CommandBars::add(const Command &command)
{
    if (command.opensGroup)
        m_menus[command.menu]->addSeparator();
    QAction *action = make(command.name, command.menu, QString::fromUtf16(command.caption), command.button,
        command.keys, [this, run = command.run] { run(m_form); });
    if (command.hint) {
        action->setToolTip(QString::fromUtf16(command.hint));
        m_menus[command.menu]->setToolTipsVisible(true);
    }
    m_entries.push_back(
        {action, [] { return true; }, [this, test = command.enabled] { return !test || test(m_form); }});
}

void CommandBars::add(const ViewCommand &command)
{
    const QString caption = command.caption ? QString::fromUtf16(command.caption) : viewCaption(command.kind);
    QAction *action = make(command.name, command.menu, caption, command.button, QKeySequence(command.key),
        [this, &command] { m_form.manager().ShowView(command.kind); });
    const auto isShown = [this, &command] {
        const TProject *project = m_form.manager().GetCurrentProject();
        return project && command.isFor(project->isFact, project->entType);
    };
    m_entries.push_back({action, isShown, [] { return true; }});
}

void CommandBars::add(const AnalysisCommand &command)
{
    make(command.name, Menu::None, {}, nullptr, {}, [this, &command] {
        if (const TProject *project = m_form.manager().GetCurrentProject())
            m_form.manager().ShowView(command.kind(*project));
    });
}

void CommandBars::addProblems()
{
    QAction *action = make("actProblems", Menu::Statements, viewCaption(View::Problems), u"", {},
        [this] { m_form.manager().ShowView(View::Problems); });
    const auto isShown = [this] { return m_form.manager().Count() > 0; };
    const auto hasProblems = [this, action] {
        const TProject *project = m_form.manager().GetCurrentProject();
        const int count = project ? GetProblemCount(*project) : 0;
        action->setIconText(count > 0 ? u"Проблемы: %1"_s.arg(count) : u"Нет проблем"_s);
        return count > 0;
    };
    m_entries.push_back({action, isShown, hasProblems});
}

void CommandBars::update()
{
    for (const Entry &entry : m_entries) {
        entry.action->setVisible(entry.shown());
        entry.action->setEnabled(entry.enabled());
    }
    for (const auto &[id, menu] : m_menus) {
        const QList<QAction *> actions = menu->actions();
        menu->menuAction()->setVisible(std::any_of(
            actions.begin(), actions.end(), [](const QAction *a) { return a->isVisible() && !a->isSeparator(); }));
    }
}
