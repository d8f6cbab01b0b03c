#include "Help.h"

#include "base/Activity.h"
#include "base/files/DataFolder.h"
#include "model/names/Views.h"
#include "model/variant/Project.h"
#include "widgets/MsgUtils.h"
#include "widgets/OpenFile.h"

using namespace Qt::StringLiterals;

int GetViewHelpContext(int viewKind, const TProject &project)
{
    const bool isFact = project.isFact;
    switch (viewKind) {
    case View::Balance: return isFact ? 20001 : project.IsInvestProjectNew() ? 96563 : 70001;
    case View::Report: return isFact ? 20002 : 70002;
    case View::ReportAddition: return 20003;
    case View::Shares: return 20004;
    case View::BalanceAdditions: return 20830;
    case View::ReportAdditions: return 20831;
    case View::Forecast: return project.IsUnion() ? 93227 : project.entType == Activity::Trade ? 70027 : 70025;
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
