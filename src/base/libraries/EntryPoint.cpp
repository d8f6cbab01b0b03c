#include "EntryPoint.h"

#include "base/Error.h"

#include <QCoreApplication>
#include <QLibrary>

QFunctionPointer entryPoint(const QString &library, const char *name)
{
    enum { NotLoadable = 126, NoEntryPoint = 127 };
    QLibrary file(QCoreApplication::applicationDirPath() + u'/' + library);
    file.setLoadHints(QLibrary::PreventUnloadHint);
    if (!file.load())
        throw Error(QStringLiteral("[Ошибка загрузки библиотеки %1.dll]. Код: %2").arg(library).arg(NotLoadable));
    const QFunctionPointer function = file.resolve(name);
    if (!function)
        throw Error(
            QStringLiteral("[Ошибка загрузки программы %1]. Код: %2").arg(QLatin1StringView(name)).arg(NoEntryPoint));
    return function;
}
