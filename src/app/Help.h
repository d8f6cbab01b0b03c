#pragma once

#include <QString>

class TProject;

int GetViewHelpContext(int viewKind, const TProject &project, int page = 0); // of its tabs; answers 0 for no help

void showHelp(const QString &topic); // opens its page, or says that there is none
