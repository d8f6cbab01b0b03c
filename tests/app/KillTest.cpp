#include "RunningProgram.h"

#include <gtest/gtest.h>

#include <QProcess>
#include <QTemporaryDir>
#include <QThread>

#include <random>

using namespace Qt::StringLiterals;

// Whenever the program ends, every variant opens, as it was saved. TARVIK_KILLS says how often it is killed.
TEST(Kill, LeavesEveryVariantWhole)
{
    const QTemporaryDir folder;
    const int kills = qEnvironmentVariableIntValue("TARVIK_KILLS") ? qEnvironmentVariableIntValue("TARVIK_KILLS") : 12;
    std::mt19937 random(2012);
    std::size_t opened = 0;
    for (int kill = 0; kill < kills; ++kill) {
        QProcess session;
        session.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        session.start(QCoreApplication::applicationDirPath() + u"/session"_s, {folder.path(), QString::number(kill)});
        ASSERT_TRUE(session.waitForReadyRead()) << "the program doesn't start any more";
        QThread::msleep(random() % 1000);
        ASSERT_EQ(session.state(), QProcess::Running);
        session.kill();
        session.waitForFinished();

        RunningProgram program(folder.path());
        for (const VariantFolder::Entry &variant : program.manager->Variants().list()) {
            const TProject *project = program.manager->OpenVariant(variant.varNum);
            ASSERT_TRUE(project) << variant.varNum << " after kill " << kill;
            EXPECT_EQ(requireRow(*project, {104, 0, 1100}).GetData(1, 0), Fixed::whole(project->notes.toInt()));
            ++opened;
        }
    }
    EXPECT_GT(opened, 0u);
}
