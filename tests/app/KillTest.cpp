#include "RunningProgram.h"

#include <gtest/gtest.h>

#include <QProcess>
#include <QTemporaryDir>
#include <QThread>

#include <random>

using namespace Qt::StringLiterals;

// Whenever the program ends, every variant opens and holds what was saved last. TARVIK_KILLS says how often it is
// killed.
TEST(Kill, LeavesEveryVariantWhole)
{
    const QTemporaryDir folder;
    const int kills = qEnvironmentVariableIntValue("TARVIK_KILLS") ? qEnvironmentVariableIntValue("TARVIK_KILLS") : 12;
    std::mt19937 random(2012);
    constexpr int Patience = 120'000; // milliseconds
    std::map<int, int> saved; // the number that each variant held at its last finished save
    std::size_t opened = 0;
    for (int kill = 0; kill < kills; ++kill) {
        QProcess session;
        session.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        const bool whileSaving = kill % 2 == 1;
        QStringList arguments{folder.path(), QString::number(kill)};
        if (whileSaving)
            arguments << QString::number(random() % 4);
        session.start(QCoreApplication::applicationDirPath() + u"/session"_s, arguments);
        ASSERT_TRUE(session.waitForReadyRead(Patience)) << "the program doesn't start any more";
        if (!whileSaving) {
            QThread::msleep(random() % 1000);
            ASSERT_EQ(session.state(), QProcess::Running);
            session.kill();
        }
        ASSERT_TRUE(session.waitForFinished(Patience));
        ASSERT_EQ(session.exitStatus(), QProcess::CrashExit);
        for (const QByteArray &line : session.readAll().split('\n')) {
            const QList<QByteArray> words = line.split(' ');
            if (words[0] == "saved")
                saved[words[1].toInt()] = words[2].toInt();
            else if (words[0] == "deleting")
                saved.erase(words[1].toInt());
        }

        RunningProgram program(folder.path());
        for (const auto &[variant, number] : saved) {
            EXPECT_GE(openVariant(program.manager->Variants().fileName(variant), program.manager.get())->notes.toInt(),
                number);
        }
        for (const VariantFolder::Entry &variant : program.manager->Variants().list()) {
            const TProject *project = program.manager->OpenVariant(variant.varNum);
            ASSERT_TRUE(project) << variant.varNum << " after kill " << kill;
            EXPECT_EQ(requireRow(*project, {104, 0, 1100}).GetData(1, 0), Fixed::whole(project->notes.toInt()));
            ++opened;
        }
    }
    EXPECT_GT(opened, 0u);
}
