#include "base/files/SafeFile.h"
#include "base/Error.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QLockFile>
#include <QScopedValueRollback>
#include <QTemporaryDir>

#include <csignal>
#include <fcntl.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {
bool syncFails = false;
}

// Takes the place of the system's function in this test program.
extern "C" int fdatasync(int file)
{
    if (!syncFails)
        return int(syscall(SYS_fdatasync, file));
    errno = EIO;
    return -1;
}

TEST(SafeFile, KeepsTheOldFileWhenTheNewOneDoesNotFit)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"t"_s);
    SafeFile::replace(path, "old");
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    for (rlim_t room : {0, 5000}) { // a full disk
        const rlimit full{room, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        EXPECT_THROW(SafeFile::replace(path, QByteArray(10000, 'x')), Error);
        setrlimit(RLIMIT_FSIZE, &before);
        EXPECT_EQ(SafeFile::read(path), "old");
    }
    const auto complaint = [](auto work) {
        try {
            work();
        } catch (const Error &error) {
            return error.text();
        }
        return QString();
    };
    EXPECT_EQ(complaint([] { SafeFile::replace(u"/proc/version"_s, "x"); }), u"Ошибка при записи в файл /proc/version");
    EXPECT_EQ(complaint([] { SafeFile::read(u"/proc/none"_s); }), u"Ошибка открытия файла: /proc/none");
}

TEST(SafeFile, KeepsTheOldFileWhenTheNewOneDoesNotReachTheDisk)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"t"_s);
    SafeFile::replace(path, "old");
    const QScopedValueRollback failing(syncFails, true);
    EXPECT_THROW(SafeFile::replace(path, "new"), Error);
    EXPECT_EQ(SafeFile::read(path), "old");
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList{u"t"_s});
}

TEST(SafeFile, TakesTheLockThatAKilledProgramHasLeftEmpty)
{
    const QTemporaryDir folder;
    const QString ofRunning = folder.filePath(u"running"_s), ofKilled = folder.filePath(u"killed"_s);
    const auto emptyLock = [](const QString &path) { EXPECT_TRUE(QFile::resize(path + u".lock"_s, 0)); };
    QLockFile running(ofRunning + u".lock"_s);
    ASSERT_TRUE(running.lock());
    emptyLock(ofRunning);
    const std::jthread meanwhile([&] { EXPECT_THROW(SafeFile::lock(ofRunning), Error); });
    SafeFile::replace(ofKilled + u".lock"_s, " ");
    emptyLock(ofKilled);
    EXPECT_TRUE(SafeFile::lock(ofKilled)->isLocked());
}

// The check takes a lease for a moment, and whoever opens a leased file sends its holder a signal.
TEST(SafeFile, SurvivesWhenTheFileIsOpenedWhileItIsChecked)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"t"_s);
    SafeFile::replace(path, "old");
    {
        const std::jthread other([name = QFile::encodeName(path)](const std::stop_token &stop) {
            while (!stop.stop_requested())
                close(open(name.constData(), O_RDONLY | O_NONBLOCK));
        });
        for (int check = 0; check < 20'000; ++check)
            SafeFile::whyNotReplaceable(path);
    }
    EXPECT_EQ(SafeFile::whyNotReplaceable(path), QString());
}
