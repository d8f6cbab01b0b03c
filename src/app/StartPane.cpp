#include "StartPane.h"

#include <QAction>
#include <QEvent>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

StartPane::StartPane(QWidget *place) : QWidget(place), m_layout(new QVBoxLayout(this))
{
    setAutoFillBackground(true);
    m_layout->setContentsMargins(28, 20, 28, 24);
    m_layout->setSpacing(8);
    place->installEventFilter(this);
}

void StartPane::offer(const QString &heading, const QList<QAction *> &actions)
{
    if (heading == m_heading && actions == m_actions)
        return;
    m_heading = heading;
    m_actions = actions;
    while (const QLayoutItem *old = m_layout->takeAt(0)) {
        delete old->widget();
        delete old;
    }
    auto *title = new QLabel(heading);
    title->setTextFormat(Qt::PlainText);
    title->setWordWrap(true);
    title->setMinimumWidth(60 * fontMetrics().averageCharWidth());
    m_layout->addWidget(title);
    for (QAction *action : actions) {
        auto *button = new QPushButton(action->text());
        button->setAutoDefault(true); // Enter presses it
        button->setToolTip(action->toolTip());
        connect(button, &QPushButton::clicked, action, &QAction::trigger);
        m_layout->addWidget(button);
    }
    if (isVisible())
        takeKeys();
}

bool StartPane::event(QEvent *event)
{
    const bool handled = QWidget::event(event);
    if (event->type() == QEvent::LayoutRequest) // only now its new buttons count
        centre();
    return handled;
}

void StartPane::takeKeys()
{
    if (auto *first = findChild<QPushButton *>()) {
        first->show(); // while a dialog is closing, a hidden one would not get them
        first->setFocus();
    }
}

void StartPane::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    takeKeys();
}

void StartPane::centre()
{
    adjustSize();
    move((parentWidget()->width() - width()) / 2, (parentWidget()->height() - height()) / 3);
}

bool StartPane::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Resize)
        centre();
    return QWidget::eventFilter(watched, event);
}
