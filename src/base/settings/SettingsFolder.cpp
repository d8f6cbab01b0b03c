#include "SettingsFolder.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

QString SettingsFolder()
{
    QString root = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
    if (root.isEmpty())
        root = QDir::tempPath();
    const QString folder =
        root + QStringLiteral("/TESK/") + QFileInfo(QCoreApplication::applicationFilePath()).completeBaseName();
    return (QDir().mkpath(folder) ? folder : QDir::currentPath()) + u'/';
}

QString SettingsIniPath() { return SettingsFolder() + QStringLiteral("Settings.ini"); }

QString ProjectsIniPath() { return SettingsFolder() + QStringLiteral("Projects.ini"); }

QString MonitoringIniPath() { return SettingsFolder() + QStringLiteral("Monitoring.ini"); }

QString ComparisonIniPath() { return SettingsFolder() + QStringLiteral("Comparison.ini"); }

QString SettingsRootPath() { return SettingsFolder() + QStringLiteral("Registry.ini"); }
