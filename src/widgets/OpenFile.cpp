#include "OpenFile.h"

#include "MsgUtils.h"

#include "base/files/DataFolder.h"

#include <QDesktopServices>
#include <QShortcut>
#include <QUrl>
#include <QWidget>

void openFile(const QString &path)
{
    if (!QDesktopServices::openUrl(QUrl::fromLocalFile(path)))
        ShowWarning(QStringLiteral("На компьютере нет программы, которая открывает этот файл:\n%1").arg(path));
}

void offerHelp(QWidget &window, int topic)
{
    if (const QString page = helpPage(topic); !page.isEmpty())
        new QShortcut(QKeySequence::HelpContents, &window, [page] { guarded([&] { openFile(page); }); });
}
