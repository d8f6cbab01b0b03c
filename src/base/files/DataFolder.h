#pragma once

#include <QString>

// The data folders lie beside the program, or under TARVIK_DATA if that is set; variants are then kept only there. An
// environment variable is used because the libraries share no global variables with the program.
QString dataRoot();
QString userFolder(const QString &name); // what the user has entered; throws Error when the folder is missing
QString dataFolder(const QString &name); // what comes with the program; throws Error when there is none
QString helpPage(const QString &topic); // empty when there is none
inline QString helpPage(int topic) { return helpPage(QString::number(topic)); }
