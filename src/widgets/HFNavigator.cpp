#include "HFNavigator.h"

#include "ChoiceBox.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QToolButton>

using namespace Qt::StringLiterals;

THFNavigator::THFNavigator() : m_periods(new ChoiceBox), m_date(new QLabel)
{
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(2);
    addButton(u"«"_s, u"На первый период"_s, GridStep::FirstPeriod);
    addButton(u"‹"_s, u"На предыдущий период"_s, GridStep::PreviousPeriod);
    layout->addWidget(m_periods);
    layout->addWidget(m_date);
    addButton(u"›"_s, u"На следующий период"_s, GridStep::NextPeriod);
    addButton(u"»"_s, u"На последний период"_s, GridStep::LastPeriod);
    m_periods->setFocusPolicy(Qt::NoFocus);
    m_periods->hide();
    connect(m_periods, &QComboBox::activated, this, &THFNavigator::chosen);
    m_date->setTextFormat(Qt::PlainText);
    m_date->setAlignment(Qt::AlignCenter);
    m_date->hide();
}

void THFNavigator::addButton(const QString &text, const QString &hint, GridStep step)
{
    auto *button = m_buttons[step] = new QToolButton;
    button->setText(text);
    button->setToolTip(hint);
    button->setAutoRaise(true);
    button->setAutoRepeat(step == GridStep::PreviousPeriod || step == GridStep::NextPeriod);
    button->setFocusPolicy(Qt::NoFocus);
    button->installEventFilter(this);
    connect(button, &QToolButton::clicked, this, [this, step] { Q_EMIT stepped(step); });
    layout()->addWidget(button);
}

void THFNavigator::setPeriods(const QStringList &captions, int current)
{
    m_periods->clear();
    m_periods->addItems(captions);
    m_periods->setCurrentIndex(current);
    m_periods->setVisible(!captions.isEmpty());
}

void THFNavigator::setCaption(const QString &caption) { m_date->setText(caption); }

void THFNavigator::setShowDatePanel(bool shown) { m_date->setVisible(shown); }

void THFNavigator::enable(bool back, bool on)
{
    for (const auto &[step, button] : m_buttons)
        button->setEnabled(step == GridStep::FirstPeriod || step == GridStep::PreviousPeriod ? back : on);
}

void THFNavigator::ButtonPerform(GridStep step) { m_buttons.at(step)->click(); }

bool THFNavigator::eventFilter(QObject *watched, QEvent *event)
{
    const bool isDown = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick;
    if (!isDown && event->type() != QEvent::MouseButtonRelease)
        return false;
    for (const auto &[step, button] : m_buttons) {
        if (button != watched || !button->isEnabled())
            continue;
        if (isDown)
            Q_EMIT mouseDown(step, static_cast<QMouseEvent *>(event));
        else
            Q_EMIT mouseUp(step, static_cast<QMouseEvent *>(event));
    }
    return false;
}
