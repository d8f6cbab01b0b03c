#include "WheelFilter.h"

#include <QAbstractSpinBox>
#include <QComboBox>
#include <QCoreApplication>
#include <QEvent>

WheelFilter::WheelFilter(QCoreApplication &application) : QObject(&application)
{
    application.installEventFilter(this);
}

bool WheelFilter::eventFilter(QObject *receiver, QEvent *event)
{
    auto *const widget = qobject_cast<QWidget *>(receiver);
    if (event->type() == QEvent::Polish && widget && widget->focusPolicy() == Qt::WheelFocus)
        widget->setFocusPolicy(Qt::StrongFocus);
    const bool holdsValue = qobject_cast<QComboBox *>(receiver) || qobject_cast<QAbstractSpinBox *>(receiver);
    if (event->type() != QEvent::Wheel || !holdsValue || widget->hasFocus())
        return false;
    event->ignore(); // so that it goes to what stands around the field
    return true;
}
