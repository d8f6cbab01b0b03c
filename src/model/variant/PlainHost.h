#pragma once

#include "VariantHost.h"

#include "base/Error.h"
#include "base/Shell.h"
#include "model/families/GlobalInfo.h"

// A shell without a user: notices go unread, and nobody answers a question.
class PlainShell : public IShell {
public:
    Answer ask(const Message &message) override
    {
        if (message.answers != Answer::Ok)
            throw Error(QStringLiteral("Здесь некого спросить"));
        return Answer::Ok;
    }
    QString askSavePath(const QString &) override { return {}; }
    void StartWait() override { }
    void StopWait() override { }
    void StartSplashProgress(qint64) override { }
    void SplashStep(qint64) override { }
    void CloseSplashProgress() override { }
};

// A host without a user interface, for tools, tests and benchmarks. It provides the global families.
class PlainHost : public VariantHost {
public:
    explicit PlainHost(const GlobalInfo &info) : m_info(info) { }

    IShell &shell() const override { return m_shell; }
    TFamily *globalFamily(int number) const override { return m_info.families->family(number); }
    int GetDateId(QDate date) const override { return m_info.editions.IndexOfDate(date); }
    bool GetFinYear_360() const override { return true; }
    bool GetEnterpriseInfo(TOrgInfoRec &) const override { return false; }
    QString ChooseDocumentFileName(const QString &) const override { return {}; }

private:
    mutable PlainShell m_shell;
    const GlobalInfo &m_info;
};
