#include "SafeFile.h"

#include "base/Error.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>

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

} // namespace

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
    QSaveFile file(path);
    // A buffered file reports a full disk too late: after it has taken the old one's place.
    if (!file.open(QIODevice::WriteOnly | QIODevice::Unbuffered) || file.write(bytes) != bytes.size() || !file.commit())
        fail(QStringLiteral("Ошибка при записи в файл %1"), file, path);
}
