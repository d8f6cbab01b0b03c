#pragma once

#include "base/Shell.h"

#include <gtest/gtest.h>

#include <QStringList>

#include <deque>
#include <functional>

// Plays the user: gives the answers that a test has prepared and keeps what was said.
class ScriptedShell : public IShell {
public:
    ScriptedShell(std::initializer_list<Answer> prepared = {}) : answers(prepared) { }

    std::deque<Answer> answers;
    std::function<Answer(Answers offered)> improvise; // in place of prepared ones
    std::deque<QString> paths;
    QStringList texts; // of all messages, in order
    Message last;
    int waiting = 0; // open wait cursors
    qint64 total = 0, done = 0, stepped = 0; // of the splash progress

    Answer ask(const Message &message) override
    {
        texts << message.text;
        last = message;
        if (message.answers == Answer::Ok)
            return Answer::Ok;
        if (improvise)
            return improvise(message.answers);
        const Answer answer = next(answers, message.text, Answer::Cancel);
        EXPECT_TRUE(message.answers & answer) << "no such button: " << qPrintable(message.text);
        return answer;
    }
    QString askSavePath(const QString &proposal) override { return next(paths, proposal, QString()); }

    void StartWait() override { ++waiting; }
    void StopWait() override { --waiting; }
    void StartSplashProgress(qint64 all) override { total = all, done = 0; }
    void SplashStep(qint64 step) override { stepped = done += step; }
    void CloseSplashProgress() override { done = total; }

private:
    template<class Value> static Value next(std::deque<Value> &prepared, const QString &question, Value none)
    {
        if (prepared.empty()) {
            ADD_FAILURE() << "nobody expected: " << qPrintable(question);
            return none;
        }
        Value value = std::move(prepared.front());
        prepared.pop_front();
        return value;
    }
};
