#include "TargetFile.h"

#include "base/files/SafeFile.h"
#include "documents/ERTFException.h"

#include <QFileInfo>
#include <QSaveFile>
#include <QStorageInfo>

using namespace Qt::StringLiterals;

void checkReplaceable(const QString &file)
{
    if (const QString why = SafeFile::whyNotReplaceable(file); !why.isEmpty())
        throw ERTFException(why);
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
    require(SafeFile::commit(target));
}
