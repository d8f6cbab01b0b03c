#include "KeysAhead.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QMainWindow>
#include <QMessageBox>

#include <algorithm>
#include <xcb/xproto.h>

KeysAhead::KeysAhead(QCoreApplication &application) : QObject(&application)
{
    s_only = this;
    application.installEventFilter(this);
    application.installNativeEventFilter(this);
    // A command has done its work when an event loop waits again. That of a closed dialog doesn't.
    connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, this, &KeysAhead::offer);
}

bool KeysAhead::eventFilter(QObject *receiver, QEvent *event)
{
    if (!receiver->isWindowType() || !event->spontaneous())
        return false;
    if (event->type() == QEvent::MouseButtonPress) { // what was typed before belongs where the cursor still stands
        const QPointer<QObject> window(receiver);
        letArrive();
        return !window;
    }
    if (event->type() == QEvent::ShortcutOverride) { // Qt looks for shortcuts again when the key is delivered
        event->accept();
        return true;
    }
    if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease)
        return false;
    m_keys.push_back({std::unique_ptr<QKeyEvent>(static_cast<QKeyEvent *>(event)->clone()), receiver, ++m_latest});
    return true;
}

void KeysAhead::letArrive(int last)
{
    while (s_only && s_only->next() != s_only->m_keys.end() && s_only->next()->number <= last)
        s_only->deliver();
}

// Qt passes over keys that were still on their way to a dialog when it was destroyed.
bool KeysAhead::nativeEventFilter(const QByteArray &kind, void *event, qintptr *)
{
    auto *key = static_cast<xcb_key_press_event_t *>(event); // a release has the same form
    const int type = kind == "xcb_generic_event_t" ? key->response_type & 0x7F : 0;
    if ((type != XCB_KEY_PRESS && type != XCB_KEY_RELEASE) || QWidget::find(key->event))
        return false;
    const QWidget *window = QApplication::activeModalWidget();
    if (!window || qobject_cast<const QMessageBox *>(window)) { // nobody answers what he hasn't seen
        const QWidgetList all = QApplication::topLevelWidgets();
        const auto main = std::ranges::find_if(all, [](QWidget *each) { return qobject_cast<QMainWindow *>(each); });
        window = main == all.end() ? nullptr : *main;
    }
    if (window)
        key->event = xcb_window_t(window->internalWinId());
    return false;
}

std::deque<KeysAhead::Key>::iterator KeysAhead::next()
{
    const QWindow *const front = QGuiApplication::focusWindow(), *const modal = QGuiApplication::modalWindow();
    if (front && QApplication::activePopupWidget()) // a menu, or the names that a field proposes
        return m_keys.begin();
    if (!front || !front->isVisible() || (modal && modal != front && !modal->isAncestorOf(front)))
        return m_keys.end(); // a dialog is opening or closing
    if (!qobject_cast<QMessageBox *>(QApplication::activeModalWidget()))
        return m_keys.begin();
    return std::ranges::find(m_keys, front, &Key::pressedIn); // nobody answers what he hasn't seen
}

void KeysAhead::offer()
{
    if (m_delivering || next() == m_keys.end())
        return;
    m_delivering = true;
    QMetaObject::invokeMethod(this, &KeysAhead::deliver, Qt::QueuedConnection);
}

void KeysAhead::deliver()
{
    m_delivering = false; // the key may open a dialog, which takes those behind it
    const auto found = next();
    if (found == m_keys.end())
        return;
    const std::unique_ptr<QKeyEvent> key = std::move(found->event);
    m_keys.erase(found);
    QCoreApplication::sendEvent(QGuiApplication::focusWindow(), key.get());
}
