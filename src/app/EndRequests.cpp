#include "EndRequests.h"

#include "KeysAhead.h"
#include "MainPlanForm.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QSessionManager>
#include <QSocketNotifier>
#include <QThread>

#include <csignal>
#include <fcntl.h>
#include <unistd.h>

namespace {

constexpr int endSignals[] = {SIGTERM, SIGINT, SIGHUP};
int pipeEnds[2] = {-1, -1}; // a signal handler may hardly do more than write

void writeSignal(int)
{
    const int error = errno;
    [[maybe_unused]] const auto written = write(pipeEnds[1], "", 1); // a full pipe tells enough
    errno = error;
}

// `nohup` and the shell's background jobs have some of them ignored, and that stays.
void handle(int number, void (*handler)(int))
{
    struct sigaction before = {}, now = {};
    sigaction(number, nullptr, &before);
    now.sa_handler = handler;
    now.sa_flags = SA_RESTART;
    if (before.sa_handler != SIG_IGN)
        sigaction(number, &now, nullptr);
}

// No dialog is open, and no command waits for one.
bool isIdle() { return QThread::currentThread()->loopLevel() <= 1 && !QApplication::activeModalWidget(); }

} // namespace

EndRequests::EndRequests(TMainPlanForm &window) : m_window(window)
{
    connect(qApp, &QGuiApplication::commitDataRequest, this, &EndRequests::logOut, Qt::DirectConnection);
    connect(
        QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, this, &EndRequests::closeIfIdle);
    if (pipe2(pipeEnds, O_CLOEXEC | O_NONBLOCK) != 0)
        return;
    auto *notifier = new QSocketNotifier(pipeEnds[0], QSocketNotifier::Read, this);
    connect(notifier, &QSocketNotifier::activated, this, &EndRequests::signalled);
    for (int number : endSignals)
        handle(number, writeSignal);
    handle(SIGPIPE, SIG_IGN); // a warning to a terminal that is gone must not end the program either
}

EndRequests::~EndRequests()
{
    for (int number : endSignals)
        handle(number, SIG_DFL);
    for (int end : pipeEnds)
        close(end);
}

void EndRequests::signalled()
{
    char number;
    while (read(pipeEnds[0], &number, 1) > 0)
        m_wanted = true;
    if (!isIdle())
        QApplication::alert(QApplication::activeWindow());
}

void EndRequests::closeIfIdle()
{
    if (m_wanted && isIdle()) {
        m_wanted = false;
        const auto close = [this] {
            QGuiApplication::sync(); // the window system may still have keys that were typed before
            m_window.close();
        };
        QMetaObject::invokeMethod(&m_window, close, Qt::QueuedConnection);
    }
}

void EndRequests::logOut(QSessionManager &session)
{
    if (!session.allowsInteraction())
        return;
    if (isIdle())
        KeysAhead::letArrive();
    if (isIdle() && m_window.end())
        session.release();
    else
        session.cancel();
    if (!isIdle())
        QApplication::alert(QApplication::activeWindow());
}
