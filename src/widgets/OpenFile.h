#pragma once

#include <QString>

class QWidget;

void openFile(const QString &path); // in the program that the desktop has for it, or says that there is none
void offerHelp(QWidget &window, int topic); // on F1, when there is a page about it
