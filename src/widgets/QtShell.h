#pragma once

#include "base/Shell.h"

#include <QPointer>
#include <QProgressBar>

// The IShell of the program: Qt message boxes over the active window. Texts are always plain, never markup.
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
