#pragma once

#include <QString>

int GetViewHelpContext(int viewKind, bool isFact, bool isUnion, int entType); // 0: no help page

void showHelp(const QString &topic); // opens its page, or says that there is none
