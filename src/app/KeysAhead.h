#pragma once

#include <QAbstractNativeEventFilter>
#include <QKeyEvent>
#include <QPointer>
#include <QWindow>

#include <deque>
#include <memory>

class QCoreApplication;

// Keys typed while a command works, or faster than dialogs open and close. The window system sends each to the window
// that was in front when it was pressed; here it waits until the program is ready for it, and goes to the one in front
// then. So keys keep their order, and none reaches a dialog that is closed.
class KeysAhead final : public QObject, public QAbstractNativeEventFilter {
public:
    explicit KeysAhead(QCoreApplication &application);

protected:
    bool eventFilter(QObject *receiver, QEvent *event) override;
    bool nativeEventFilter(const QByteArray &kind, void *event, qintptr *) override;

private:
    struct Key {
        std::unique_ptr<QKeyEvent> event;
        QPointer<QObject> pressedIn;
    };

    std::deque<Key>::iterator next(); // end: none can be delivered yet
    void offer();
    void deliver();

    std::deque<Key> m_keys;
    bool m_delivering = false;
};
