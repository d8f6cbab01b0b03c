#pragma once

#include <QString>

// The data folders lie beside the program, or under TARVIK_DATA if that is set; variants are then kept only there. An
// environment variable is used because the libraries share no global variables with the program.
QString dataRoot();
QString dataFolder(const QString &name); // throws Error when there is none
QString helpPage(const QString &topic); // empty when there is none
inline QString helpPage(int topic) { return helpPage(QString::number(topic)); }
