#pragma once

#include <QObject>

class QSessionManager;
class TMainPlanForm;

// Logging out, shutting down, closing the terminal, Ctrl+C and `kill` end the program as the × of its window does: they
// ask about unsaved variants first. While a dialog is open, signals wait for its end, and a log-out is refused.
class EndRequests final : public QObject {
public:
    explicit EndRequests(TMainPlanForm &window);
    ~EndRequests() override;

private:
    void signalled();
    void closeIfIdle();
    void logOut(QSessionManager &session);

    TMainPlanForm &m_window;
    bool m_wanted = false;
};
