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
    ~KeysAhead() override { s_only = nullptr; }

    // Before the program ends, it takes what was typed until then. Later keys answer no question that nobody has seen.
    static int latest() { return s_only ? s_only->m_latest : 0; }
    static void letArrive(int last = latest());

protected:
    bool eventFilter(QObject *receiver, QEvent *event) override;
    bool nativeEventFilter(const QByteArray &kind, void *event, qintptr *) override;

private:
    struct Key {
        std::unique_ptr<QKeyEvent> event;
        QPointer<QObject> pressedIn;
        int number;
    };

    std::deque<Key>::iterator next(); // end: none can be delivered yet
    void offer();
    void deliver();

    std::deque<Key> m_keys;
    bool m_delivering = false;
    int m_latest = 0; // the number of the key that was typed last
    inline static KeysAhead *s_only = nullptr;
};
