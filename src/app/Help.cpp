#include "Help.h"

#include "base/Activity.h"
#include "base/DataFolder.h"
#include "widgets/MsgUtils.h"
#include "widgets/OpenFile.h"

using namespace Qt::StringLiterals;

int GetViewHelpContext(int viewKind, bool isFact, bool isUnion, int entType)
{
    switch (viewKind) {
    case 2: return isFact ? 20001 : 70001;
    case 3: return isFact ? 20002 : 70002;
    case 8: return 20003;
    case 9: return 20004;
    case 520: return 20830;
    case 521: return 20831;
    case 600: return isUnion ? 93227 : entType == Activity::Trade ? 70027 : 70025;
    default: return viewKind > 20000 ? 39688 : viewKind > 10000 ? 20021 : 0;
    }
}

void showHelp(const QString &topic)
{
    const QString page = helpPage(topic);
    if (page.isEmpty())
        ShowInfo(u"Справка не найдена"_s);
    else
        openFile(page);
}
