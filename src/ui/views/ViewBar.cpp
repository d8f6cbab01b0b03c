#include "ViewBar.h"

#include "PrimaryGridForm.h"

#include "model/variant/Project.h"
#include "widgets/HFNavigator.h"
#include "widgets/TextEdits.h"

#include <QLabel>
#include <QMenu>
#include <QWidgetAction>

using namespace Qt::StringLiterals;

namespace {
constexpr int GroupGap = 12;
}

ViewBar::ViewBar(TPrimaryGridForm &form) :
    m_form(form),
    m_periods(new THFNavigator),
    m_periodTools(addWidget(m_periods)),
    m_space(addGap(0)),
    m_unit(new QLabel)
{
    m_periods->setContentsMargins(0, 0, GroupGap, 0);
    connect(m_periods, &THFNavigator::stepped, this,
        [this](GridStep step) { m_form.run({.run = [step](TPrimaryGridForm &f) { f.go(step); }}); });
    connect(m_periods, &THFNavigator::chosen, this, [this](int index) {
        m_form.run(
            {.run = [index](TPrimaryGridForm &f) { f.setPeriod(f.periodChoice().from + index * f.periodStep()); }});
        listPeriods(); // goes back when a typed text was refused
    });
    widgetForAction(m_space)->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    const struct {
        const char16_t *text, *hint;
        After after;
    } directions[] = {
        {u"↵", u"Режим ввода данных по периоду", After::Period},
        {u"→", u"Режим ввода данных по строке", After::Right},
        {u"↓", u"Режим ввода данных по колонке", After::Down},
    };
    for (const auto &d : directions) {
        QAction *tool = addTool(QString::fromUtf16(d.text), QString::fromUtf16(d.hint),
            [after = d.after](TPrimaryGridForm &f) { f.after = f.after == after ? After::Stay : after; });
        tool->setCheckable(true);
        m_after.emplace_back(tool, d.after);
    }
    m_unit->setContentsMargins(GroupGap, 0, GroupGap, 0);
}

QAction *ViewBar::addTool(
    const QString &text, const QString &hint, std::function<void(TPrimaryGridForm &)> run, QAction *before)
{
    auto *tool = new QAction(hint.isEmpty() ? text : hint, this); // the menu has room for it
    tool->setIconText(text);
    tool->setToolTip(plainHint(hint));
    connect(
        tool, &QAction::triggered, this, [this, button = ViewButton{.run = std::move(run)}] { m_form.run(button); });
    insertAction(before, tool);
    return tool;
}

QAction *ViewBar::addGap(int width, QAction *before)
{
    auto *gap = new QWidget;
    gap->setMinimumWidth(width);
    return insertWidget(before, gap);
}

void ViewBar::describe()
{
    listPeriods();
    listButtons();
    m_unit->setText(m_form.table().moneyUnit());
    update();
}

void ViewBar::offerIn(QMenu &menu)
{
    for (QAction *tool : actions()) {
        if (qobject_cast<QWidgetAction *>(tool))
            menu.addSeparator();
        else
            menu.addAction(tool);
    }
    menu.menuAction()->setVisible(!menu.isEmpty());
}

void ViewBar::listPeriods()
{
    const PeriodRange choice = m_form.periodChoice();
    const TableSpec &spec = m_form.table().spec();
    const bool chooses = spec.periods == Periods::Current;
    QStringList dates;
    for (int period = choice.from; chooses && period <= choice.to; period += m_form.periodStep())
        dates += DateToText(m_form.GetProject().periods().GetDate(period));
    m_periods->setPeriods(dates, (m_form.period() - choice.from) / m_form.periodStep());
    m_periodTools->setVisible(chooses ? choice.to > 0 : !spec.hasOnePeriod()); // opening values leave nothing to choose
}

void ViewBar::listButtons()
{
    const QList<ViewButton> &described = m_form.table().spec().buttons;
    const bool same = std::equal(m_buttons.begin(), m_buttons.end(), described.begin(), described.end(),
        [](const QAction *tool, const ViewButton &b) { return tool->iconText() == b.text; });
    if (same)
        return;
    for (QAction *tool : m_buttons) {
        removeAction(tool);
        tool->deleteLater(); // it may be the one that was clicked
    }
    m_buttons.clear();
    for (int place = 0; place < described.size(); ++place) {
        const ViewButton &b = described[place];
        m_buttons.push_back(!b.run ? addGap(GroupGap, m_space)
                                   : addTool(
                                         b.text, b.hint,
                                         [place](TPrimaryGridForm &f) {
                                             // A copy: it may change the description.
                                             const ViewButton pressed = f.table().spec().buttons[place];
                                             pressed.run(f);
                                         },
                                         m_space));
    }
}

void ViewBar::update()
{
    const TableSpec &spec = m_form.table().spec();
    m_periods->enable(m_form.canGo(GridStep::PreviousPeriod), m_form.canGo(GridStep::NextPeriod));
    for (std::size_t i = 0; i < m_buttons.size(); ++i) {
        const ViewButton &b = spec.buttons[qsizetype(i)];
        m_buttons[i]->setCheckable(b.pressed || b.ticked);
        m_buttons[i]->setChecked(b.ticked ? b.ticked(m_form) : b.pressed.value_or(false));
        m_buttons[i]->setEnabled(!b.enabled || b.enabled(m_form));
    }
    const bool one = spec.hasOnePeriod();
    for (const auto &[tool, after] : m_after) {
        const bool leadsSomewhere = after == After::Down
            || (after == After::Right ? !one : spec.entry.offersPeriod && (one || spec.columns.size() > 1));
        tool->setVisible(!m_form.table().readOnly && spec.entry.after != After::Stay && leadsSomewhere);
        tool->setChecked(m_form.after == after);
    }
}
