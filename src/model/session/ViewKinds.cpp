#include "ViewKinds.h"

#include "base/Shell.h"

#include <algorithm>
#include <vector>

namespace {

struct ViewKind {
    int kind;
    const char *className; // of the window
    const char16_t *caption; // some windows complete it
};

// All that there are, whether or not their class is registered.
constexpr ViewKind allViewKinds[] = {
    {View::Base, "TPrimaryForm", u"Базовое окно просмотра"},
    {View::Balance, "TBalanceForm", u"Баланс (форма №1)"},
    {View::Report, "TReportForm", u"Отчет (форма №2)"},
    {View::ReportAddition, "TReportAddForm", u"Дополнение к форме №2"},
    {View::Shares, "TStocksForm", u"Сведения об акциях"},
    {View::FactProducts, "TFactProductForm", u"Производство и реализация продукции"},
    {View::FactRevenue, "TIOFactProductGainForm", u"Выручка от реализации продукции"},
    {View::FactCosts, "TFactPromExpensesForm", u"Затраты на производство продукции"},
    {View::FactProfitUse, "TUseProfitForm", u"Использование прибыли"},
    {View::Production, "TPlanProductForm", u"План производства и реализации продукции"},
    {View::Sales, "TIOSaleForm", u" Планируемая выручка от реализации продукции"},
    {View::Materials, "TIOPlanMatResourcesForm", u" Планирование материальных ресурсов"},
    {View::MaterialStocks, "TIOMatResStorageForm", u"Запасы ресурсов на складе на начало планирования"},
    {View::OtherActivity, "TIONonRealForm", u"Планируемая прочая деятельность"},
    {View::Staff, "TIOPlanSalaryForm", u"Планирование трудовых ресурсов"},
    {View::Costs, "TIOPlanExpensesForm", u"Планируемые затраты на производство и реализацию"},
    {View::Investments, "TInvestForm", u"Планирование приобретения основных средств и НА"},
    {View::AssetSales, "TOPFSaleForm", u" План реализации основных средств"},
    {View::ProductStocks, "TIOProductStorageForm", u"Запасы продукции и НЗП на начало планирования"},
    {View::MaterialSales, "TMaterialsSaleForm", u" План реализации материальных ресурсов"},
    {View::Taxes, "TTaxesForm", u"Расчет налогов, сборов, начислений"},
    {View::OtherCashFlows, "TOtherOperForm", u"Планируемые прочие притоки и оттоки денежных средств"},
    {View::Payables, "TCrdReturnForm", u" Погашение кредиторской задолженности, возникшей на начало планирования"},
    {View::MaterialNorms, "TMatNormativesForm", u""},
    {View::Depreciation, "TDepreciationForm", u"Планируемые амортизационные отчисления"},
    {View::Rates, "TfmRatesForm", u"Дополнительные данные"},
    {View::Receivables, "TPayDebtsForm", u"Погашение дебиторской задолженности, возникшей на начало планирования"},
    {View::FarmTaxBase, "TECXNProfitForm", u"Формирование налоговой базы для расчета ЕСХН"},
    {View::Contributions, "TfmInsurancePayments", u"Расчет страховых взносов"},
    {View::OilSections, "TOilSectionsForm", u"Коэффициенты выработанности участков добычи нефти"},
    {View::SemiProductNorms, "TfmSemiProductNormatives", u"Планируемый расход полуфабрикатов"},
    {View::ProductExportDuties, "TProductExportPayForm", u"Вывозные таможенные пошлины"},
    {View::MaterialExcise, "TMatResExciseForm", u"Материальные ресурсы. Акцизные платежи"},
    {View::MaterialCustoms, "TMatResCustomPayForm", u". Ввозные таможенные платежи"},
    {View::AssetCustoms, "TInvestCustomPayForm", u". Ввозные таможенные платежи"},
    {View::ProductCustomers, "TProdCustomersForm", u"План реализации продукции покупателям"},
    {View::ProductCustomerSales, "TIOCustomersSaleForm", u"Планируемая выручка от реализации продукции покупателям"},
    {View::MaterialSuppliers, "TMatResSuppliersForm", u"Планирование закупки ресурсов у поставщиков (количество)"},
    {View::MaterialSupplierPurchases, "TBuySuppliersForm",
        u"Планирование приобретения материальных ресурсов у поставщиков"},
    {View::AssetSuppliers, "TOPFSupplierForm", u"План приобретения основных средств и НА у поставщиков"},
    {View::OpeningLoans, "TfmLoansReturn", u"Погашение заемных средств, возникших на начало планирования"},
    {View::Loans, "TfmLoanAggrements", u"Заемное соглашение"},
    {View::Debtors, "TDebitorsForm", u"Погашение"},
    {View::Creditors, "TCreditorsForm", u"Погашение кредиторской задолженности перед поставщиками  "},
    {View::Goods, "TIOPlanGoodsForm", u"Закупка и реализация товаров"},
    {View::GoodsPurchases, "TBuyGoodsForm", u"Планирование приобретения товаров"},
    {View::GoodsSales, "TSaleGoodsForm", u"Планируемая выручка от реализации товаров"},
    {View::TradeCosts, "TIOTradeExpensesForm", u"Планируемые издержки обращения"},
    {View::GoodsStocks, "TIOGoodsStorageForm", u"Запасы товаров на складе на начало планирования"},
    {View::GoodsLosses, "TfmGoodsLoss", u"Ожидаемые потери при хранении товаров на складе"},
    {View::GoodsCustoms, "TfmBuyPayForm", u". Ввозные таможенные платежи"},
    {View::GoodsSalePayments, "TfmSalePayForm", u". Платежи, связанные с реализацией товара"},
    {View::TradeStaff, "TTradeSalaryForm", u"Планирование трудовых ресурсов"},
    {View::PaymentTerms, "TIOPrognosMoneyForm", u"Условия оплаты"},
    {View::GoodsCustomers, "TGoodsCustomersForm", u"Реализация товаров покупателям"},
    {View::GoodsCustomerSales, "TCoodsCustomersSaleForm", u"Планируемая выручка от реализации товара покупателям"},
    {View::GoodsSuppliers, "TGoodsSuppliersForm", u"Приобретение товаров у поставщиков"},
    {View::GoodsSupplierPurchases, "TGoodsSuppliersBuyForm", u"Планируемая стоимость товара у поставщиков"},
    {View::CustomerExcise, "TfmCustomerExciseForm", u"Планируемые к получению суммы акцизов по "},
    {View::SupplierExcise, "TfmSupplierExciseForm", u"Планируемые к уплате суммы акцизов по "},
    {View::VariableCostNorms, "TVarExpensesNormativesForm", u"Затраты "},
    {View::WorkInProgress, "TNZPPercentForm", u"Процент затрат в незавершенном производстве"},
    {View::Budget, "TIOFactBudgetForm", u"Расчеты с бюджетом"},
    {View::CashFlow, "TIOFactMoneyFlowForm", u"Отчет о движении денежных средств"},
    {View::FactMaterials, "TIOFactMatResourcesForm", u"Затраты на материальные ресурсы"},
    {View::FactStaff, "TIOFactSalaryForm", u"Трудовые ресурсы"},
    {View::Leasing, "TfmLeasings", u"Лизинговое соглашение"},
    {View::AssetWriteOff, "TfmWriteOffCostsOS", u"Учет расходов по ОС, НА и земельным участкам"},
    {View::OpeningAssets, "TOldFundsForm", u" Основные средства и НА на начало планирования"},
    {View::OpeningInvestments, "TIOOldInvestForm", u" Незавершенные капвложения на начало планирования"},
    {View::ProfitUse, "TTPlanUseProfitForm", u"Планируемое использование прибыли"},
    {View::TaxesByBudget, "TAssessmentTaxForm", u"Распределение налогов по бюджетам"},
    {View::VatCorrection, "TfmAdjustNDS", u"Корректировка планового НДС"},
    {View::OwnMeans, "TfmOwnMeans", u"Собственные средства предприятия на начало планирования"},
    {View::OwnMeansInvested, "TfmOwnMeansToInvest",
        u"Планируемое использование средств предприятия на финансирование инвестиций"},
    {View::FactServiceRevenue, "TIOFactServiceGainForm", u"Выручка от реализации услуг"},
    {View::FactOtherRevenue, "TFactOtherGainForm", u"Выручка от реализации"},
    {View::FactServiceCosts, "TFactServiceExpensesForm", u"Затраты"},
    {View::FactOtherStaff, "TSalaryForOtherForm", u"Трудовые ресурсы"},
    {View::ServiceRevenue, "TIOPlanServiceGainForm", u"Планируемая выручка от реализации услуг"},
    {View::ServiceCustomers, "TServiceCustomersForm", u"Планирование выручки по потребителям"},
    {View::OtherRevenue, "TPlanOtherGainForm", u"Планируемая выручка от реализации"},
    {View::ServiceCosts, "TIOServExpensesForm", u"Планируемые затраты на оказание услуг"},
    {View::ServiceSuppliers, "TIOExpensesSuppliersForm", u"Поставщики материальных ресурсов"},
    {View::OtherStaff, "TPlanSalaryForOtherForm", u"Планирование трудовых ресурсов"},
    {View::ServiceMaterials, "TfmMatResForService", u"Планирование затрат на материальные ресурсы"},
    {View::FactGoods, "TIOFactGoodsForm", u"Товары"},
    {View::FactGoodsCost, "TIOBuyCostForm", u"Закупочная стоимость реализованных товаров"},
    {View::FactGoodsRevenue, "TIOFactGoodsGainForm", u"Выручка от реализации товаров"},
    {View::FactTradeCosts, "TFactTradeExpensesForm", u"Затраты на торговую деятельность"},
    {View::Problems, "TfmProblems", u"Проблемы"},
    {View::BalanceAdditions, "TBalanceDopForm", u"Дополнительные данные по балансу"},
    {View::ReportAdditions, "TReportDopForm", u"Дополнительные данные по отчету"},
    {View::Forecast, "TBalancePlanForm", u"Аналитический прогнозный баланс"},
    {View::IncomeAndExpenses, "TFinInputIncomeAndExpensesForm", u"Доходы и расходы"},
    {View::Property, "TFinInputPropertyForm", u"Имущество и источники финансирования"},
};

struct Registered {
    int kind;
    MakeView make;
};

std::vector<Registered> &registry()
{
    static std::vector<Registered> classes;
    return classes;
}

MakeView find(int kind)
{
    const auto found =
        std::find_if(registry().begin(), registry().end(), [&](const Registered &r) { return r.kind == kind; });
    return found == registry().end() ? nullptr : found->make;
}

} // namespace

QString viewCaption(int kind)
{
    const auto found = std::find_if(
        std::begin(allViewKinds), std::end(allViewKinds), [&](const ViewKind &k) { return k.kind == kind; });
    return found == std::end(allViewKinds) ? QString() : QString::fromUtf16(found->caption).trimmed();
}

void RegisterViewClass(int kind, MakeView make) { registry().push_back({kind, make}); }
bool hasViewClass(int kind) { return find(kind) != nullptr; }

MakeView GetViewClass(int kind)
{
    if (const MakeView make = find(kind))
        return make;
    throw EViewRegistrationError(QStringLiteral("Класс просмотра с дескриптором %1 не зарегистрирован").arg(kind));
}

void EViewNotice::show(IShell &shell) const { shell.ShowInfo(text(), QStringLiteral("Внимание")); }
