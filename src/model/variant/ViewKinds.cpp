#include "ViewKinds.h"

#include <algorithm>
#include <vector>

namespace {

struct ViewKind {
    int kind;
    const char *className;   // of the window
    const char16_t *caption; // some windows complete it
};

// All that there are, whether or not their class is registered.
constexpr ViewKind kinds[] = {
    {0, "TPrimaryForm", u"Базовое окно просмотра"},
    {2, "TBalanceForm", u"Баланс (форма №1)"},
    {3, "TReportForm", u"Отчет (форма №2)"},
    {8, "TReportAddForm", u"Дополнение к форме №2"},
    {9, "TStocksForm", u"Сведения об акциях"},
    {10, "TFactProductForm", u"Производство и реализация продукции"},
    {15, "TIOFactProductGainForm", u"Выручка от реализации продукции"},
    {16, "TFactPromExpensesForm", u"Затраты на производство продукции"},
    {17, "TUseProfitForm", u"Использование прибыли"},
    {21, "TPlanProductForm", u"План производства и реализации продукции"},
    {22, "TIOSaleForm", u" Планируемая выручка от реализации продукции"},
    {23, "TIOPlanMatResourcesForm", u" Планирование материальных ресурсов"},
    {24, "TIOMatResStorageForm", u"Запасы ресурсов на складе на начало планирования"},
    {25, "TIONonRealForm", u"Планируемая прочая деятельность"},
    {26, "TIOPlanSalaryForm", u"Планирование трудовых ресурсов"},
    {27, "TIOPlanExpensesForm", u"Планируемые затраты на производство и реализацию"},
    {28, "TInvestForm", u"Планирование приобретения основных средств и НА"},
    {29, "TOPFSaleForm", u" План реализации основных средств"},
    {30, "TIOProductStorageForm", u"Запасы продукции и НЗП на начало планирования"},
    {31, "TMaterialsSaleForm", u" План реализации материальных ресурсов"},
    {32, "TTaxesForm", u"Расчет налогов, сборов, начислений"},
    {34, "TOtherOperForm", u"Планируемые прочие притоки и оттоки денежных средств"},
    {35, "TCrdReturnForm", u" Погашение кредиторской задолженности, возникшей на начало планирования"},
    {36, "TMatNormativesForm", u""},
    {37, "TDepreciationForm", u"Планируемые амортизационные отчисления"},
    {38, "TfmRatesForm", u"Дополнительные данные"},
    {40, "TPayDebtsForm", u"Погашение дебиторской задолженности, возникшей на начало планирования"},
    {41, "TECXNProfitForm", u"Формирование налоговой базы для расчета ЕСХН"},
    {42, "TfmInsurancePayments", u"Расчет страховых взносов"},
    {43, "TOilSectionsForm", u"Коэффициенты выработанности участков добычи  нефти"},
    {44, "TfmSemiProductNormatives", u"Планируемый расход полуфабрикатов"},
    {45, "TProductExportPayForm", u"Вывозные таможенные пошлины"},
    {46, "TMatResExciseForm", u"Материальные ресурсы. Акцизные платежи"},
    {47, "TMatResCustomPayForm", u". Ввозные таможенные платежи"},
    {49, "TInvestCustomPayForm", u". Ввозные таможенные платежи"},
    {50, "TProdCustomersForm", u"План реализации продукции покупателям"},
    {51, "TIOCustomersSaleForm", u"Планируемая выручка от реализации продукции покупателям"},
    {52, "TMatResSuppliersForm", u"Планирование закупки ресурсов у поставщиков (количество)"},
    {53, "TBuySuppliersForm", u"Планирование приобретения материальных ресурсов у поставщиков"},
    {54, "TOPFSupplierForm", u"План приобретения основных средств и НА у поставщиков"},
    {55, "TfmLoansReturn", u"Погашение заемных средств, возникших на начало планирования"},
    {56, "TfmLoanAggrements", u"Заемное соглашение"},
    {58, "TDebitorsForm", u"Погашение"},
    {59, "TCreditorsForm", u"Погашение кредиторской задолженности перед поставщиками  "},
    {60, "TIOPlanGoodsForm", u"План закупки и реализации товаров"},
    {61, "TBuyGoodsForm", u"Планирование приобретения  товаров"},
    {62, "TSaleGoodsForm", u"Планируемая выручка от реализации товаров"},
    {63, "TIOTradeExpensesForm", u"Планируемые издержки обращения"},
    {64, "TIOGoodsStorageForm", u"Запасы товаров на складе на начало планирования"},
    {65, "TfmGoodsLoss", u"Ожидаемые потери при хранении товаров на складе"},
    {66, "TfmBuyPayForm", u". Ввозные таможенные платежи"},
    {67, "TfmSalePayForm", u". Платежи, связанные с реализацией товара"},
    {68, "TTradeSalaryForm", u"Планирование трудовых ресурсов"},
    {70, "TIOPrognosMoneyForm", u"Условия оплаты"},
    {71, "TGoodsCustomersForm", u"Реализация товаров покупателям"},
    {72, "TCoodsCustomersSaleForm", u"Планируемая выручка от реализации товара покупателям"},
    {73, "TGoodsSuppliersForm", u"Приобретение товаров у поставщиков"},
    {74, "TGoodsSuppliersBuyForm", u"Планируемая стоимость товара у поставщиков"},
    {75, "TfmCustomerExciseForm", u"Планируемые к получению суммы акцизов по "},
    {76, "TfmSupplierExciseForm", u"Планируемые к уплате суммы акцизов по "},
    {77, "TVarExpensesNormativesForm", u"Затраты "},
    {78, "TNZPPercentForm", u"Процент затрат в незавершенном производстве"},
    {79, "TIOFactBudgetForm", u"Расчеты с бюджетом"},
    {81, "TIOFactMoneyFlowForm", u"Отчет о движении денежных средств"},
    {84, "TIOFactMatResourcesForm", u"Затраты на материальные ресурсы"},
    {85, "TIOFactSalaryForm", u"Трудовые ресурсы"},
    {90, "TfmLeasings", u"Лизинговое соглашение"},
    {91, "TfmWriteOffCostsOS", u"Учет расходов по ОС, НА и земельным участкам"},
    {92, "TOldFundsForm", u" Основные средства и НА на начало планирования"},
    {93, "TIOOldInvestForm", u" Незавершенные капвложения на начало планирования"},
    {94, "TTPlanUseProfitForm", u"Планируемое использование прибыли"},
    {95, "TAssessmentTaxForm", u"Распределение налогов по бюджетам"},
    {96, "TfmAdjustNDS", u"Корректировка планового НДС"},
    {97, "TfmOwnMeans", u"Собственные средства предприятия на начало планирования"},
    {98, "TfmOwnMeansToInvest", u"Планируемое использование средств предприятия на финансирование инвестиций"},
    {301, "TIOFactServiceGainForm", u"Выручка от реализации услуг"},
    {302, "TFactOtherGainForm", u"Выручка от реализации"},
    {303, "TFactServiceExpensesForm", u"Затраты"},
    {304, "TSalaryForOtherForm", u"Трудовые ресурсы"},
    {321, "TIOPlanServiceGainForm", u"Планируемая выручка от реализации услуг"},
    {322, "TServiceCustomersForm", u"Планирование выручки по потребителям"},
    {323, "TPlanOtherGainForm", u"Планируемая выручка от реализации"},
    {324, "TIOServExpensesForm", u"Планируемые затраты на оказание услуг"},
    {325, "TIOExpensesSuppliersForm", u"Поставщики материальных ресурсов"},
    {326, "TPlanSalaryForOtherForm", u"Планирование трудовых ресурсов"},
    {327, "TfmMatResForService", u"Планирование затрат на материальные ресурсы"},
    {360, "TIOFactGoodsForm", u"Товары"},
    {361, "TIOBuyCostForm", u"Закупочная стоимость реализованных товаров"},
    {362, "TIOFactGoodsGainForm", u"Выручка от реализации товаров"},
    {363, "TFactTradeExpensesForm", u"Затраты на торговую деятельность"},
    {401, "TfmProblems", u"Проблемы"},
    {520, "TBalanceDopForm", u"Дополнительные данные по балансу"},
    {521, "TReportDopForm", u"Дополнительные данные по отчету"},
    {600, "TBalancePlanForm", u"Аналитический прогнозный баланс"},
    {606, "TFinInputIncomeAndExpensesForm", u"Доходы и расходы"},
    {607, "TFinInputPropertyForm", u"Имущество и источники финансирования"},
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
    const auto found = std::find_if(registry().begin(), registry().end(), [&](const Registered &r) { return r.kind == kind; });
    return found == registry().end() ? nullptr : found->make;
}

} // namespace

QString viewCaption(int kind)
{
    const auto found = std::find_if(std::begin(kinds), std::end(kinds), [&](const ViewKind &k) { return k.kind == kind; });
    return found == std::end(kinds) ? QString() : QString::fromUtf16(found->caption).trimmed();
}

void RegisterViewClass(int kind, MakeView make) { registry().push_back({kind, make}); }
bool hasViewClass(int kind) { return find(kind) != nullptr; }

MakeView GetViewClass(int kind)
{
    if (const MakeView make = find(kind))
        return make;
    throw EViewRegistrationError(QStringLiteral("Класс просмотра с дескриптором %1 не зарегистрирован").arg(kind));
}
