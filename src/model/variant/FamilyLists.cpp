#include "FamilyLists.h"

#include "Project.h"

namespace {

using namespace Activities;

constexpr struct {
    const char *className;
    unsigned facts, plans; // of which activities
} families[] = {
    {"TServiceFamily", All, All},
    {"TAnlEcoFamily", Usual, All},
    {"TFinBalanceInputFamily", Usual, None},
    {"TFinPlanBalanceInputFamily", None, All},
    {"TFinReportInputFamily", Usual, All},
    {"TFinReportAddInputFamily", Usual, None},
    {"TFinStocksInputFamily", Usual, None},
    {"TFinLocalDopInFamily", Usual, None},
    {"TFactGainFamily", Usual & ~Trade, None},
    {"TFactGoodsFamily", Trade, None},
    {"TFactEcoFamily", Production | Agriculture, None},
    {"TFactExpensesFamily", Services | Other, None},
    {"TFactTradeFamily", Trade, None},
    {"TFactProfitFamily", Usual, None},
    {"TFactInputFlowFamily", Usual, None},
    {"TInpBudgetFamily", Usual, None},
    {"TFlowAnalysisFamily", Usual, None},
    {"TUseProfitFamily", Usual, None},
    {"TFinLocalIncomeAndExpensesInFamily", SimplifiedTax, None},
    {"TFinLocalPropertyInFamily", SimplifiedTax, None},
    {"TLoansFamily", None, All},
    {"TSubLoansFamily", None, All},
    {"TInvestFamily", None, All},
    {"TSubInvestFamily", None, All},
    {"TFundsFamily", None, All},
    {"TProductFamily", None, Production | Agriculture},
    {"TCostPriceFamily", None, Production | Agriculture},
    {"TGoodsFamily", None, Trade},
    {"TExpensesFamily", None, Trade},
    {"TPlanServiceFamily", None, Services},
    {"TPlanGainFamily", None, Other},
    {"TPlanExpensesFamily", None, Services | Other},
    {"TLeasingFamily", None, All},
    {"TCrdReturnFamily", None, All},
    {"TPartnersFamily", None, All},
    {"TTaxFamily", None, All},
    {"TPaymentFamily", None, All},
    {"TOperationFamily", None, All},
    {"TProfitFamily", None, All},
    {"TOtherOperationFamily", None, All},
    {"TPlanUseProfitFamily", None, All},
    {"TOnPayFamily", None, All & ~Trade},
    {"TFinLocalReportOutFamily", Usual, All},
    {"TFinLocalBalanceDataFamily", None, All},
    {"TFinLocalBalanceOutFamily", Usual, All},
};

} // namespace

std::vector<const char *> familiesOf(const VariantContext &variant)
{
    const unsigned activity = Activities::of(variant.GetEntType(), variant.GetIsFact());
    std::vector<const char *> names;
    for (const auto &family : families) {
        if ((variant.GetIsFact() ? family.facts : family.plans) & activity)
            names.push_back(family.className);
    }
    return names;
}

void VyrCreateFamilies(TProject &project) { project.createFamilies(familiesOf(project)); }

void VyrDropExtraFamilies(TProject &project) { project.dropFamiliesBut(familiesOf(project)); }
