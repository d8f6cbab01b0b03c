#include "OpenFile.h"

#include "MsgUtils.h"

#include <QDesktopServices>
#include <QUrl>

void openFile(const QString &path)
{
    if (!QDesktopServices::openUrl(QUrl::fromLocalFile(path)))
        ShowWarning(QStringLiteral("На компьютере нет программы, которая открывает этот файл:\n%1").arg(path));
}
