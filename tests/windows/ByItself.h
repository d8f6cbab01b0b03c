#pragma once

#include "widgets/MsgUtils.h"

#include <QApplication>
#include <QLibraryInfo>
#include <QMainWindow>
#include <QTextStream>
#include <QTimer>
#include <QTranslator>

// Shows a library's dialog over an empty main window, to be driven by tools/drive.sh. `show` runs it and prints what it
// answers. The word "dark" among the arguments stands for a dark theme.
inline int showByItself(int argc, char **argv,
    const std::function<void(QMainWindow &window, const QStringList &wishes, QTextStream &out)> &show)
{
    QApplication application(argc, argv);
    application.setApplicationName(QStringLiteral("Tarvik")); // tools/drive.sh waits for its windows
    QTranslator russian;
    if (russian.load(QStringLiteral("qtbase_ru"), QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        application.installTranslator(&russian);
    const QStringList wishes = application.arguments().mid(1);
    if (wishes.contains(QStringLiteral("dark")))
        QApplication::setPalette(QPalette(QColor(53, 53, 53)));

    QMainWindow window;
    window.setWindowTitle(application.applicationName());
    window.resize(1200, 800);
    window.show();
    QTimer::singleShot(500, &window, [&] {
        guarded([&] {
            QTextStream out(stdout);
            show(window, wishes, out);
        });
        window.close();
    });
    return application.exec();
}
