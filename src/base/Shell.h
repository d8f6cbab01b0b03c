#pragma once

#include <QFlags>
#include <QString>

enum class Answer : quint16 {
    Yes = 0x1,
    YesToAll = 0x2,
    No = 0x4,
    NoToAll = 0x8,
    Change = 0x10,
    Continue = 0x20,
    Ok = 0x40,
    Cancel = 0x80,
    Ignore = 0x100,
    Retry = 0x200,
    Abort = 0x400,
    All = 0x800,
};
Q_DECLARE_FLAGS(Answers, Answer)
Q_DECLARE_OPERATORS_FOR_FLAGS(Answers)

// How the model asks the user and shows messages, so that it can run without windows.
class IShell {
public:
    struct Message {
        enum class Kind { Warning, Error, Information, Question, Plain };

        Kind kind = Kind::Information;
        QString text = {};
        Answers answers = Answer::Ok;
        QString caption = {}; // empty: the default caption of the kind
        int helpTopic = 0; // adds a help button if that page exists
        bool isFinal = false; // agreeing can't be undone, so Enter refuses
    };

    virtual ~IShell() = default;

    virtual Answer ask(const Message &message) = 0; // one of message.answers
    virtual QString askSavePath(const QString &proposal) = 0; // empty: cancelled

    virtual void StartWait() = 0; // shows the wait cursor; calls nest. Prefer the guard Wait
    virtual void StopWait() = 0;

    virtual void StartSplashProgress(qint64 total) = 0; // without a splash window these do nothing
    virtual void SplashStep(qint64 step) = 0;
    virtual void CloseSplashProgress() = 0;

    void ShowError(const QString &text) { ask({.kind = Message::Kind::Error, .text = text}); }
    void ShowWarning(const QString &text) { ask({.kind = Message::Kind::Warning, .text = text}); }
    void ShowInfo(const QString &text, const QString &caption = {}) { ask({.text = text, .caption = caption}); }

    bool WarningOkCancel(const QString &text)
    {
        return agrees(Message::Kind::Warning, text, Answer::Ok, Answer::Cancel);
    }
    bool ConfirmOkCancel(const QString &text)
    {
        return agrees(Message::Kind::Question, text, Answer::Ok, Answer::Cancel);
    }
    bool ConfirmYesNo(const QString &text) { return agrees(Message::Kind::Question, text, Answer::Yes, Answer::No); }
    bool ConfirmLoss(const QString &text) // of what no command brings back
    {
        return ask({.kind = Message::Kind::Question,
                   .text = text,
                   .answers = Answer::Yes | Answer::No,
                   .isFinal = true})
            == Answer::Yes;
    }
    Answer WarningYesNoCancel(const QString &text)
    {
        return ask({Message::Kind::Warning, text, Answer::Yes | Answer::No | Answer::Cancel});
    }
    Answer ConfirmYesNoCancel(const QString &text)
    {
        return ask({Message::Kind::Question, text, Answer::Yes | Answer::No | Answer::Cancel});
    }

    class Wait {
    public:
        explicit Wait(IShell &shell) : m_shell(shell) { shell.StartWait(); }
        ~Wait() { m_shell.StopWait(); }
        Wait(const Wait &) = delete;
        Wait &operator=(const Wait &) = delete;

    private:
        IShell &m_shell;
    };

private:
    bool agrees(Message::Kind kind, const QString &text, Answer yes, Answer no)
    {
        return ask({kind, text, yes | no}) == yes;
    }
};
