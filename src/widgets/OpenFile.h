#pragma once

#include <QString>

void openFile(const QString &path); // in the program that the desktop has for it, or says that there is none
