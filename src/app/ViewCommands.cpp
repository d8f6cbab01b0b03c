#include "Command.h"

#include "base/Activity.h"
#include "model/names/Views.h"

namespace {

using namespace Activities;
constexpr unsigned Makers = Production | Agriculture, Workers = Makers | Services;

constexpr ViewCommand commands[] = {
    {"actBalance", Menu::Statements, View::Balance, Usual, None, u"&Баланс (форма №1)", u"Баланс",
        Qt::CTRL | Qt::Key_1},
    {"actBalance", Menu::Statements, View::Balance, None, Usual, u"Исходный &баланс", u"Баланс", Qt::CTRL | Qt::Key_1},
    {"actReport", Menu::Statements, View::Report, Usual, None, u"&Отчет (форма №2)", u"Отчет", Qt::CTRL | Qt::Key_2},
    {"actReport", Menu::Statements, View::Report, None, Usual, u"Исходный &отчет о прибылях и убытках", u"Отчет",
        Qt::CTRL | Qt::Key_2},
    {"actReportAdd", Menu::Statements, View::ReportAddition, Usual, None},
    {"actStocks", Menu::Statements, View::Shares, Usual, None},
    {"actFactMoney", Menu::Statements, View::CashFlow, Usual, None},
    {"actIncomeAndExpenses", Menu::Statements, View::IncomeAndExpenses, SimplifiedTax, None, nullptr,
        u"Доходы и расходы", Qt::CTRL | Qt::Key_1},
    {"actPropertyForSimple", Menu::Statements, View::Property, SimplifiedTax, None, nullptr, u"Имущество",
        Qt::CTRL | Qt::Key_2},

    {"actDataProduct", Menu::Economy, View::FactProducts, Makers, None},
    {"actFactGoods", Menu::Economy, View::FactGoods, Trade, None},
    {"actFactGoodsBuyCost", Menu::Economy, View::FactGoodsCost, Trade, None},
    {"actDataGain", Menu::Economy, View::FactRevenue, Makers, None},
    {"actDataGain", Menu::Economy, View::FactGoodsRevenue, Trade, None},
    {"actDataGain", Menu::Economy, View::FactServiceRevenue, Services, None},
    {"actDataGain", Menu::Economy, View::FactOtherRevenue, Other, None},
    {"actDataCost", Menu::Economy, View::FactCosts, Makers, None},
    {"actDataCost", Menu::Economy, View::FactTradeCosts, Trade, None},
    {"actDataCost", Menu::Economy, View::FactServiceCosts, Services | Other, None},
    {"actDataMatRes", Menu::Economy, View::FactMaterials, Makers, None},
    {"actDataSalary", Menu::Economy, View::FactStaff, Workers, None},
    {"actDataSalary", Menu::Economy, View::FactOtherStaff, Trade | Other, None},
    {"actDataUsage", Menu::Economy, View::FactProfitUse, Usual, None},

    {"actPlanDataOPF", Menu::Opening, View::OpeningAssets, None, All},
    {"actPlanDataFunds", Menu::Opening, View::OpeningInvestments, None, All},
    {"actPlanProdStorage", Menu::Opening, View::ProductStocks, None, Makers},
    {"actMatResStorage", Menu::Opening, View::MaterialStocks, None, Workers},
    {"actTradeStorage", Menu::Opening, View::GoodsStocks, None, Trade},
    {"actPlanDataLoans", Menu::Opening, View::OpeningLoans, None, All},
    {"actPlanDataCrdReturn", Menu::Opening, View::Payables, None, All},
    {"actPlanDataDbtReturn", Menu::Opening, View::Receivables, None, All},

    {"actPlanProduction", Menu::Plan, View::Production, None, Makers},
    {"actPlanProductRealization", Menu::Plan, View::Sales, None, Makers},
    {"actPlanServiceGain", Menu::Plan, View::ServiceRevenue, None, Services},
    {"actPlanServiceGain", Menu::Plan, View::OtherRevenue, None, Other},
    {"actPlanCostPrice", Menu::Plan, View::Costs, None, Makers},
    {"actPlanCostPrice", Menu::Plan, View::ServiceCosts, None, Services | Other},
    {"actPlanMatResource", Menu::Plan, View::Materials, None, Makers},
    {"actPlanMatResource", Menu::Plan, View::ServiceMaterials, None, Services},
    {"actTradePlanGoods", Menu::Plan, View::Goods, None, Trade},
    {"actTradeCostGoods", Menu::Plan, View::GoodsPurchases, None, Trade},
    {"actTradeGainGoods", Menu::Plan, View::GoodsSales, None, Trade},
    {"actTradePlanExpenses", Menu::Plan, View::TradeCosts, None, Trade},
    {"actPlanSalary", Menu::Plan, View::Staff, None, Workers},
    {"actPlanSalary", Menu::Plan, View::TradeStaff, None, Trade},
    {"actPlanSalary", Menu::Plan, View::OtherStaff, None, Other},
    {"actPlanOPFBuy", Menu::Plan, View::Investments, None, All},
    {"actDepreciation", Menu::Plan, View::Depreciation, None, All},
    {"actPlanOPFSale", Menu::Plan, View::AssetSales, None, All},
    {"actPlanResoursesSale", Menu::Plan, View::MaterialSales, None, Makers},
    {"actPlanNonReal", Menu::Plan, View::OtherActivity, None, All},
    {"actPlanOther", Menu::Plan, View::OtherCashFlows, None, All},
    {"actPlanTaxes", Menu::Plan, View::Taxes, None, All},
    {"actUseProfit", Menu::Plan, View::ProfitUse, None, All},
    {"actMeansToInvest", Menu::Plan, View::OwnMeansInvested, None, All},
    {"actPlanItemLoans", Menu::Plan, View::Loans, None, All},
    {"actLeasing", Menu::Plan, View::Leasing, None, All},
    {"actPlanPrognosysBalance", Menu::Plan, View::PaymentTerms, None, All},
    {"actPlanAnlPrognosys", Menu::Plan, View::Forecast, None, All},
};

} // namespace

bool ViewCommand::isFor(bool isFact, int entType) const
{
    return (isFact ? facts : plans) & Activities::of(entType, isFact);
}

std::span<const ViewCommand> viewCommands() { return commands; }
