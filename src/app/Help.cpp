#include "Help.h"

#include "base/Activity.h"
#include "base/files/DataFolder.h"
#include "model/names/Views.h"
#include "widgets/MsgUtils.h"
#include "widgets/OpenFile.h"

using namespace Qt::StringLiterals;

int GetViewHelpContext(int viewKind, bool isFact, bool isUnion, int entType)
{
    switch (viewKind) {
    case View::Balance: return isFact ? 20001 : 70001;
    case View::Report: return isFact ? 20002 : 70002;
    case View::ReportAddition: return 20003;
    case View::Shares: return 20004;
    case View::BalanceAdditions: return 20830;
    case View::ReportAdditions: return 20831;
    case View::Forecast: return isUnion ? 93227 : entType == Activity::Trade ? 70027 : 70025;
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
