#pragma once

#include <QString>

// Where the program and its libraries keep a user's settings: the same folder for all that run in one process.
QString SettingsFolder(); // ends with a slash

QString SettingsIniPath(); // of the program
QString ProjectsIniPath(); // of each variant
QString MonitoringIniPath();
QString ComparisonIniPath();
QString SettingsRootPath(); // typed values, for TVyrRegIniFile
