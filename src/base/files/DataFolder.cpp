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

} // namespace

QString dataRoot() { return qEnvironmentVariable("TARVIK_DATA", QCoreApplication::applicationDirPath()); }

QString dataFolder(const QString &name)
{
    const QStringList places = placesOf(name);
    for (const QString &folder : places) {
        if (QDir(folder).exists())
            return folder;
    }
    throw Error(QStringLiteral("Директория \"%1\" не существует!").arg(places.first()));
}

QString helpPage(const QString &topic)
{
    for (const QString &page : placesOf(QStringLiteral("help/%1.html").arg(topic))) {
        if (QFile::exists(page))
            return page;
    }
    return {};
}
