#include "DataFolder.h"

#include "base/Error.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>

namespace {

// What comes with the program stays beside it, unless the other place has its own.
QStringList placesOf(const QString &name)
{
    return {QDir(dataRoot()).filePath(name), QDir(QCoreApplication::applicationDirPath()).filePath(name)};
}

QString firstPresent(const QStringList &folders)
{
    for (const QString &folder : folders) {
        if (QDir(folder).exists())
            return folder;
    }
    throw Error(QStringLiteral("Директория \"%1\" не существует!").arg(folders.first()));
}

} // namespace

QString dataRoot() { return qEnvironmentVariable("TARVIK_DATA", QCoreApplication::applicationDirPath()); }

// A drive may be away for a moment: what lies beside the program then is another enterprise's.
QString userFolder(const QString &name) { return firstPresent({QDir(dataRoot()).filePath(name)}); }

QString dataFolder(const QString &name) { return firstPresent(placesOf(name)); }

QString helpPage(const QString &topic)
{
    for (const QString &page : placesOf(QStringLiteral("help/%1.html").arg(topic))) {
        if (QFile::exists(page))
            return page;
    }
    return {};
}
