#include "EntryPoint.h"

#include "base/Error.h"

#include <QCoreApplication>
#include <QLibrary>

namespace {

enum LoadFault { NotLoadable = 126, NoEntryPoint = 127 };

bool loadLibrary(QLibrary &file, const QString &library)
{
    file.setFileName(QCoreApplication::applicationDirPath() + u'/' + library);
    file.setLoadHints(QLibrary::PreventUnloadHint);
    return file.load();
}

} // namespace

bool hasLibrary(const QString &library)
{
    QLibrary file;
    return loadLibrary(file, library);
}

QFunctionPointer findEntryPoint(const QString &library, const char *name)
{
    QLibrary file;
    if (!loadLibrary(file, library))
        throw Error(QStringLiteral("[Ошибка загрузки библиотеки %1.dll]. Код: %2").arg(library).arg(NotLoadable));
    return file.resolve(name);
}

QFunctionPointer entryPoint(const QString &library, const char *name)
{
    const QFunctionPointer function = findEntryPoint(library, name);
    if (!function)
        throw Error(
            QStringLiteral("[Ошибка загрузки программы %1]. Код: %2").arg(QLatin1StringView(name)).arg(NoEntryPoint));
    return function;
}
