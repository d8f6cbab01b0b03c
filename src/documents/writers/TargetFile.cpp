#include "TargetFile.h"

#include "documents/ERTFException.h"

#include <QFileInfo>
#include <QSaveFile>
#include <QStorageInfo>

#include <fcntl.h>

using namespace Qt::StringLiterals;

namespace {

// Nobody else may have the file open when it is leased for writing; a file system without leases can't tell.
bool isOpenElsewhere(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return false;
    const bool taken = fcntl(file.handle(), F_SETLEASE, F_WRLCK) != 0 && errno == EAGAIN;
    fcntl(file.handle(), F_SETLEASE, F_UNLCK);
    return taken;
}

} // namespace

void checkReplaceable(const QString &file)
{
    const QFileInfo old(file);
    constexpr auto anybodyWrites = QFile::WriteOwner | QFile::WriteGroup | QFile::WriteOther;
    if (old.exists() && !(old.permissions() & anybodyWrites))
        throw ERTFException(u"Файл \"%1\" доступен только для чтения"_s.arg(file));
    if (isOpenElsewhere(file))
        throw ERTFException(
            u"Невозможно открыть файл\n\"%1\"\nВероятно, он уже используется другим приложением."_s.arg(file));
}

void replaceDocument(const QString &file, const std::function<void(const Sink &)> &write)
{
    checkReplaceable(file);
    QSaveFile target(file);
    const auto require = [&](bool done) {
        if (!done)
            throw ERTFException(u"Невозможно записать файл\n\"%1\"\n%2"_s.arg(file, target.errorString()));
    };
    require(target.open(QIODevice::WriteOnly | QIODevice::Unbuffered)); // buffered, a full disk is noticed too late
    write([&](const QByteArray &bytes) {
        if (target.write(bytes) != bytes.size())
            throw ERTFException(u"Недостаточно места на диске %1 для записи файла \"%2\""_s.arg(
                QStorageInfo(QFileInfo(file).path()).rootPath(), file));
    });
    require(target.commit());
}
