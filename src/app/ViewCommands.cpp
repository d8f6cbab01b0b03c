#include "Command.h"

#include "base/Activity.h"

namespace {

using namespace Activities;
constexpr unsigned Makers = Production | Agriculture, Workers = Makers | Services;

constexpr ViewCommand commands[] = {
    {"actBalance", Menu::Statements, 2, Usual, None, u"&Баланс (форма №1)", u"Баланс", Qt::CTRL | Qt::Key_1},
    {"actBalance", Menu::Statements, 2, None, Usual, u"Исходный &баланс", u"Баланс", Qt::CTRL | Qt::Key_1},
    {"actReport", Menu::Statements, 3, Usual, None, u"&Отчет (форма №2)", u"Отчет", Qt::CTRL | Qt::Key_2},
    {"actReport", Menu::Statements, 3, None, Usual, u"Исходный &отчет о прибылях и убытках", u"Отчет", Qt::CTRL | Qt::Key_2},
    {"actReportAdd", Menu::Statements, 8, Usual, None},
    {"actStocks", Menu::Statements, 9, Usual, None},
    {"actFactMoney", Menu::Statements, 81, Usual, None},
    {"actIncomeAndExpenses", Menu::Statements, 606, SimplifiedTax, None, nullptr, u"Доходы и расходы", Qt::CTRL | Qt::Key_1},
    {"actPropertyForSimple", Menu::Statements, 607, SimplifiedTax, None, nullptr, u"Имущество", Qt::CTRL | Qt::Key_2},

    {"actDataProduct", Menu::Economy, 10, Makers, None},
    {"actFactGoods", Menu::Economy, 360, Trade, None},
    {"actFactGoodsBuyCost", Menu::Economy, 361, Trade, None},
    {"actDataGain", Menu::Economy, 15, Makers, None},
    {"actDataGain", Menu::Economy, 362, Trade, None},
    {"actDataGain", Menu::Economy, 301, Services, None},
    {"actDataGain", Menu::Economy, 302, Other, None},
    {"actDataCost", Menu::Economy, 16, Makers, None},
    {"actDataCost", Menu::Economy, 363, Trade, None},
    {"actDataCost", Menu::Economy, 303, Services | Other, None},
    {"actDataMatRes", Menu::Economy, 84, Makers, None},
    {"actDataSalary", Menu::Economy, 85, Workers, None},
    {"actDataSalary", Menu::Economy, 304, Trade | Other, None},
    {"actDataUsage", Menu::Economy, 17, Usual, None},

    {"actPlanDataOPF", Menu::Opening, 92, None, All},
    {"actPlanDataFunds", Menu::Opening, 93, None, All},
    {"actPlanProdStorage", Menu::Opening, 30, None, Makers},
    {"actMatResStorage", Menu::Opening, 24, None, Workers},
    {"actTradeStorage", Menu::Opening, 64, None, Trade},
    {"actPlanDataLoans", Menu::Opening, 55, None, All},
    {"actPlanDataCrdReturn", Menu::Opening, 35, None, All},
    {"actPlanDataDbtReturn", Menu::Opening, 40, None, All},

    {"actPlanProduction", Menu::Plan, 21, None, Makers},
    {"actPlanProductRealization", Menu::Plan, 22, None, Makers},
    {"actPlanServiceGain", Menu::Plan, 321, None, Services},
    {"actPlanServiceGain", Menu::Plan, 323, None, Other},
    {"actPlanCostPrice", Menu::Plan, 27, None, Makers},
    {"actPlanCostPrice", Menu::Plan, 324, None, Services | Other},
    {"actPlanMatResource", Menu::Plan, 23, None, Makers},
    {"actPlanMatResource", Menu::Plan, 327, None, Services},
    {"actTradePlanGoods", Menu::Plan, 60, None, Trade},
    {"actTradeCostGoods", Menu::Plan, 61, None, Trade},
    {"actTradeGainGoods", Menu::Plan, 62, None, Trade},
    {"actTradePlanExpenses", Menu::Plan, 63, None, Trade},
    {"actPlanSalary", Menu::Plan, 26, None, Workers},
    {"actPlanSalary", Menu::Plan, 68, None, Trade},
    {"actPlanSalary", Menu::Plan, 326, None, Other},
    {"actPlanOPFBuy", Menu::Plan, 28, None, All},
    {"actDepreciation", Menu::Plan, 37, None, All},
    {"actPlanOPFSale", Menu::Plan, 29, None, All},
    {"actPlanResoursesSale", Menu::Plan, 31, None, All},
    {"actPlanNonReal", Menu::Plan, 25, None, All},
    {"actPlanOther", Menu::Plan, 34, None, All},
    {"actPlanTaxes", Menu::Plan, 32, None, All},
    {"actUseProfit", Menu::Plan, 94, None, All},
    {"actMeansToInvest", Menu::Plan, 98, None, All},
    {"actPlanItemLoans", Menu::Plan, 56, None, All},
    {"actLeasing", Menu::Plan, 90, None, All},
    {"actPlanPrognosysBalance", Menu::Plan, 70, None, All},
    {"actPlanAnlPrognosys", Menu::Plan, 600, None, All},
};

} // namespace

bool ViewCommand::isFor(bool isFact, int entType) const
{
    return (isFact ? facts : plans) & Activities::of(entType, isFact);
}

std::span<const ViewCommand> viewCommands() { return commands; }
