#include "SafeFile.h"

#include "base/Error.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>

#include <csignal>
#include <fcntl.h>
#include <unistd.h>

namespace {

// Data that come from other systems may be spelled otherwise: "OKVED.sch".
QString present(const QString &path)
{
    const QFileInfo file(path);
    if (file.exists())
        return path;
    for (const QString &name : file.dir().entryList(QDir::Files)) {
        if (name.compare(file.fileName(), Qt::CaseInsensitive) == 0)
            return file.dir().filePath(name);
    }
    return path;
}

// The system's reason is not in the user's language.
[[noreturn]] void fail(const QString &text, const QFileDevice &file, const QString &path)
{
    qWarning("%s: %s", qPrintable(path), qPrintable(file.errorString()));
    throw Error(text.arg(path));
}

// Nobody else may have the file open when it is leased for writing; a file system without leases can't tell.
bool isOpenElsewhere(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return false;
    fcntl(file.handle(), F_SETSIG, SIGURG); // whoever opens a leased file signals us, and the default signal is fatal
    const bool taken = fcntl(file.handle(), F_SETLEASE, F_WRLCK) != 0 && errno == EAGAIN;
    fcntl(file.handle(), F_SETLEASE, F_UNLCK);
    return taken;
}

// Makes the new name of a file last through a power cut. Some file systems can't; the data are safe either way.
void syncFolder(const QString &path)
{
    const int folder = open(QFile::encodeName(path).constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0)
        return;
    fsync(folder);
    close(folder);
}

} // namespace

QString SafeFile::whyNotReplaceable(const QString &path)
{
    const QFileInfo old(path);
    constexpr auto anybodyWrites = QFile::WriteOwner | QFile::WriteGroup | QFile::WriteOther;
    if (old.exists() && !(old.permissions() & anybodyWrites))
        return QStringLiteral("Файл \"%1\" доступен только для чтения").arg(path);
    if (isOpenElsewhere(path))
        return QStringLiteral("Невозможно открыть файл\n\"%1\"\nВероятно, он уже используется другим приложением.")
            .arg(path);
    return {};
}

std::unique_ptr<QLockFile> SafeFile::lock(const QString &path)
{
    constexpr int Patience = 5000; // milliseconds
    auto lock = std::make_unique<QLockFile>(path + QStringLiteral(".lock"));
    const auto isTaken = [&lock](int patience) {
        return !lock->tryLock(patience) && lock->error() == QLockFile::LockFailedError;
    };
    bool taken = isTaken(Patience);
    // A program that was killed while it made its lock has left an empty one. Qt never removes that of a running one.
    if (taken && !lock->getLockInfo(nullptr, nullptr, nullptr)) {
        lock->removeStaleLockFile();
        taken = isTaken(0);
    }
    if (taken) // where no lock can be made at all, writing tells the reason
        throw Error(QStringLiteral("Файл \"%1\" занят другой программой.").arg(path));
    return lock;
}

bool SafeFile::commit(QSaveFile &file)
{
    if (fdatasync(file.handle()) != 0 || !file.commit()) // commit syncs too, but ignores a failure
        return false;
    syncFolder(QFileInfo(file.fileName()).absolutePath());
    return true;
}

QByteArray SafeFile::read(const QString &path)
{
    QFile file(present(path));
    const QByteArray bytes = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    if (file.error() != QFileDevice::NoError)
        fail(QStringLiteral("Ошибка открытия файла: %1"), file, path);
    return bytes;
}

void SafeFile::replace(const QString &path, const QByteArray &bytes)
{
    replaceInPieces(path, [&bytes](const Append &append) { append(bytes); });
}

void SafeFile::replaceInPieces(const QString &path, const std::function<void(const Append &)> &writeAll)
{
    QSaveFile file(path);
    const auto require = [&](bool succeeded) {
        if (!succeeded)
            fail(QStringLiteral("Ошибка при записи в файл %1"), file, path);
    };
    // A buffered file reports a full disk too late: after it has taken the old one's place.
    require(file.open(QIODevice::WriteOnly | QIODevice::Unbuffered));
    writeAll([&](QByteArrayView piece) { require(file.write(piece.data(), piece.size()) == piece.size()); });
    require(commit(file));
}
