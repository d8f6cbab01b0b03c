#pragma once

#include <QString>

// The program's data stand in folders beside it. The place that TARVIK_DATA names comes first, and variants are kept
// only there. The program and its libraries ask here; a variable of the process is one for all of them, a variable in
// the code would not be.
QString dataRoot();
QString dataFolder(const QString &name); // throws Error when there is none
QString helpPage(const QString &topic); // empty when there is none
inline QString helpPage(int topic) { return helpPage(QString::number(topic)); }
