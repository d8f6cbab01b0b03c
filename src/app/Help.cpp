#include "Help.h"

#include "base/Activity.h"
#include "base/files/DataFolder.h"
#include "model/names/Views.h"
#include "model/variant/Project.h"
#include "widgets/MsgUtils.h"
#include "widgets/OpenFile.h"

using namespace Qt::StringLiterals;

namespace {

// The pages of the help folder are named by these numbers.
enum HelpTopic {
    HelpOnProblems = 10021,
    HelpOnBalance = 20001,
    HelpOnReport = 20002,
    HelpOnReportAddition = 20003,
    HelpOnShares = 20004,
    HelpOnExtensions = 20021,
    HelpOnBalanceAdditions = 20830,
    HelpOnReportAdditions = 20831,
    HelpOnUserWindows = 39688,
    HelpOnOpeningBalance = 70001,
    HelpOnOpeningReport = 70002,
    HelpOnForecast = 70025,
    HelpOnTradeForecast = 70027,
    HelpOnTermsOfGoodsSold = 80118,
    HelpOnUnionForecast = 93227,
    HelpOnTermsOfWages = 94334,
    HelpOnTermsOfTaxes = 94335,
    HelpOnTermsOfPurchases = 94336,
    HelpOnTermsOfAssets = 94337,
    HelpOnTermsOfSales = 94338,
    HelpOnTermsOfGoodsBought = 94869,
    HelpOnFoundingBalance = 96563,
};

// Two ranges of view kinds that only the analysis programs use; each has one page.
constexpr int FirstExtension = 10001, FirstUserWindow = 20001;

HelpTopic helpOnTerms(int page, bool trades)
{
    const HelpTopic ofPages[] = {trades ? HelpOnTermsOfGoodsSold : HelpOnTermsOfSales,
        trades ? HelpOnTermsOfGoodsBought : HelpOnTermsOfPurchases, HelpOnTermsOfAssets, HelpOnTermsOfWages,
        HelpOnTermsOfTaxes};
    return ofPages[page];
}

} // namespace

int GetViewHelpContext(int viewKind, const TProject &project, int page)
{
    switch (viewKind) {
    case View::Balance:
        if (project.isFact)
            return HelpOnBalance;
        return project.IsInvestProjectNew() ? HelpOnFoundingBalance : HelpOnOpeningBalance;
    case View::Report: return project.isFact ? HelpOnReport : HelpOnOpeningReport;
    case View::ReportAddition: return HelpOnReportAddition;
    case View::Shares: return HelpOnShares;
    case View::BalanceAdditions: return HelpOnBalanceAdditions;
    case View::ReportAdditions: return HelpOnReportAdditions;
    case View::PaymentTerms: return helpOnTerms(page, project.entType == Activity::Trade);
    case View::Problems: return HelpOnProblems;
    case View::Forecast:
        if (project.IsUnion())
            return HelpOnUnionForecast;
        return project.entType == Activity::Trade ? HelpOnTradeForecast : HelpOnForecast;
    default: return viewKind >= FirstUserWindow ? HelpOnUserWindows : viewKind >= FirstExtension ? HelpOnExtensions : 0;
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
