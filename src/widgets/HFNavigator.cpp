#include "HFNavigator.h"

#include "grid/HFDrawGrid.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QToolButton>

using namespace Qt::StringLiterals;

THFNavigator::THFNavigator(THFDrawGrid &grid) : m_grid(grid), m_periods(new QComboBox)
{
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(2);
    m_first = addButton(u"«"_s, u"На первый период"_s, GridStep::FirstPeriod);
    m_previous = addButton(u"‹"_s, u"На предыдущий период"_s, GridStep::PreviousPeriod);
    layout->addWidget(m_periods);
    m_next = addButton(u"›"_s, u"На следующий период"_s, GridStep::NextPeriod);
    m_last = addButton(u"»"_s, u"На последний период"_s, GridStep::LastPeriod);
    m_periods->setFocusPolicy(Qt::NoFocus);
    m_periods->hide();

    connect(m_periods, &QComboBox::activated, this, &THFNavigator::choose);
    connect(&m_grid, &THFDrawGrid::selectionChanged, this, &THFNavigator::updateButtons);
    connect(&m_grid, &THFDrawGrid::countsChanged, this, &THFNavigator::updateButtons);
    connect(&m_grid, &THFDrawGrid::stopped, this, [this](GridStep step) {
        if (m_periods->count() > 0)
            go(step == GridStep::Left ? GridStep::PreviousPeriod : GridStep::NextPeriod);
    });
    updateButtons();
}

QToolButton *THFNavigator::addButton(const QString &text, const QString &hint, GridStep step)
{
    auto *button = new QToolButton;
    button->setText(text);
    button->setToolTip(hint);
    button->setAutoRaise(true);
    button->setAutoRepeat(step == GridStep::PreviousPeriod || step == GridStep::NextPeriod);
    button->setFocusPolicy(Qt::NoFocus);
    connect(button, &QToolButton::clicked, this, [this, step] { go(step); });
    layout()->addWidget(button);
    return button;
}

void THFNavigator::setPeriods(const QStringList &captions, int current)
{
    m_periods->clear();
    m_periods->addItems(captions);
    m_periods->setVisible(!captions.isEmpty());
    setPeriod(current);
}

void THFNavigator::setPeriod(int period)
{
    m_period = period;
    m_periods->setCurrentIndex(period);
    updateButtons();
}

void THFNavigator::go(GridStep step)
{
    if (m_periods->count() == 0) {
        m_grid.go(step);
        return;
    }
    const int last = m_periods->count() - 1;
    switch (step) {
    case GridStep::FirstPeriod: choose(0); break;
    case GridStep::PreviousPeriod: choose(std::max(m_period - 1, 0)); break;
    case GridStep::NextPeriod: choose(std::min(m_period + 1, last)); break;
    default: choose(last);
    }
}

void THFNavigator::choose(int period)
{
    const bool changes = period != m_period && m_grid.commitEdit();
    setPeriod(changes ? period : m_period); // the list goes back when a typed text was refused
    if (changes)
        Q_EMIT periodChosen(period);
}

void THFNavigator::updateButtons()
{
    const GridCore &core = m_grid.core();
    const bool isList = m_periods->count() > 0;
    const auto leads = [&core](GridStep step) { return core.destination(step, false, core.current()) != core.current(); };
    const bool left = isList ? m_period > 0 : leads(GridStep::PreviousPeriod);
    const bool right = isList ? m_period < m_periods->count() - 1 : leads(GridStep::NextPeriod);
    for (QToolButton *button : {m_first, m_previous})
        button->setEnabled(left);
    for (QToolButton *button : {m_next, m_last})
        button->setEnabled(right);
}
