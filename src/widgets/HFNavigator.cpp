#include "HFNavigator.h"

#include "ChoiceBox.h"

#include <QHBoxLayout>
#include <QToolButton>

using namespace Qt::StringLiterals;

THFNavigator::THFNavigator() : m_periods(new ChoiceBox)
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
    connect(m_periods, &QComboBox::activated, this, &THFNavigator::chosen);
}

QToolButton *THFNavigator::addButton(const QString &text, const QString &hint, GridStep step)
{
    auto *button = new QToolButton;
    button->setText(text);
    button->setToolTip(hint);
    button->setAutoRaise(true);
    button->setAutoRepeat(step == GridStep::PreviousPeriod || step == GridStep::NextPeriod);
    button->setFocusPolicy(Qt::NoFocus);
    connect(button, &QToolButton::clicked, this, [this, step] { Q_EMIT stepped(step); });
    layout()->addWidget(button);
    return button;
}

void THFNavigator::setPeriods(const QStringList &captions, int current)
{
    m_periods->clear();
    m_periods->addItems(captions);
    m_periods->setCurrentIndex(current);
    m_periods->setVisible(!captions.isEmpty());
}

void THFNavigator::enable(bool back, bool on)
{
    for (QToolButton *button : {m_first, m_previous})
        button->setEnabled(back);
    for (QToolButton *button : {m_next, m_last})
        button->setEnabled(on);
}
