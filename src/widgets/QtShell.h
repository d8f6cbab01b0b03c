#pragma once

#include "base/Shell.h"

#include <QPointer>
#include <QProgressBar>

// Asks and shows over the window in which the user works. Texts are taken as they are, never as markup.
class QtShell : public IShell {
public:
    Answer ask(const Message &message) override;
    QString askSavePath(const QString &proposal) override;

    void StartWait() override;
    void StopWait() override;

    void setSplash(QProgressBar *progress) { m_splash = progress; }
    void StartSplashProgress(qint64 total) override;
    void SplashStep(qint64 step) override;
    void CloseSplashProgress() override; // and forgets the splash

private:
    QPointer<QProgressBar> m_splash;
};
