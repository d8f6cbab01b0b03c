#pragma once

#include <QString>

class TProject;

int GetViewHelpContext(int viewKind, const TProject &project); // 0: no help page

void showHelp(const QString &topic); // opens its page, or says that there is none
