#include "Command.h"

#include "model/names/Views.h"
#include "model/variant/Project.h"

namespace {

// The kinds that depend on the variant. The others get their names from their commands.
enum AnalysisView {
    FactEconomy = 18,
    FactTradeEconomy = 370,
    FactOtherEconomy = 314,
    FactUnionEconomy = 131,
    PlanEconomy = 101,
    PlanTradeEconomy = 120,
    PlanOtherEconomy = 332,
    PlanUnionEconomy = 132,
    FactMoneyFlow = 118,
    PlanMoneyFlow = 102,
    UnionMoneyFlow = 239,
    FactCattle = 341,
    PlanCattle = 342,
    BudgetEffect = 150,
    UnionBudgetEffect = 240,
    BudgetPayments = 155,
    UnionBudgetPayments = 245,
};

template<int Kind> int forAll(const TProject &) { return Kind; }
template<int Kind> int forFarms(const TProject &project) { return project.entType == Activity::Agriculture ? Kind : 0; }

int factEconomy(const TProject &project)
{
    return project.knowsNorms()              ? FactEconomy
        : project.entType == Activity::Trade ? FactTradeEconomy
                                             : FactOtherEconomy;
}

int planEconomy(const TProject &project)
{
    switch (project.entType) {
    case Activity::Trade: return PlanTradeEconomy;
    case Activity::Other: return PlanOtherEconomy;
    default: return project.knowsNorms() ? PlanEconomy : 0;
    }
}

int unionEconomy(const TProject &project) { return project.isFact ? FactUnionEconomy : PlanUnionEconomy; }

int anyEconomy(const TProject &project)
{
    return project.IsUnion() ? unionEconomy(project) : project.isFact ? factEconomy(project) : planEconomy(project);
}

int planMoneyFlow(const TProject &project) { return project.IsUnion() ? UnionMoneyFlow : PlanMoneyFlow; }
int anyMoneyFlow(const TProject &project) { return project.isFact ? FactMoneyFlow : planMoneyFlow(project); }
int budgetEffect(const TProject &project)
{
    return project.IsUnion() && !project.isFact ? UnionBudgetEffect : BudgetEffect;
}
int budgetPayments(const TProject &project) { return project.IsUnion() ? UnionBudgetPayments : BudgetPayments; }

constexpr AnalysisCommand analyses[] = {
    {"actTDP", factEconomy},
    {"actPlanTDP", planEconomy},
    {"actFactUnionTDP", unionEconomy},
    {"actBtnTDP", anyEconomy},
    {"actPlanMoneyFlow", planMoneyFlow},
    {"actBtnMoneyFlow", anyMoneyFlow},
    {"actBudgetEffect", budgetEffect},
    {"actBudgetPay", budgetPayments},
    {"actCattleData", forFarms<FactCattle>},
    {"actPlanCattle", forFarms<PlanCattle>},
    {"actFinSrcUserData", forAll<13>},
    {"actQualityItems", forAll<403>},
    {"actPlanFinResults", forAll<603>},
    {"actPlanCostExpenses", forAll<100>},
    {"actPlanProductionFlow", forAll<103>},
    {"actPlanMatResFlow", forAll<111>},
    {"actPlanAnlIvestments", forAll<104>},
    {"actInvestResume", forAll<View::InvestmentSummary>},
    {"actPlanBalanceGAAP", forAll<503>},
    {"actPlanReportGAAP", forAll<504>},
    {"actPlanBalanceEES", forAll<505>},
    {"actFinResume", forAll<View::FinancialSummary>},
    {"actShortResume", forAll<View::ShortSummary>},
    {"actNewResume", forAll<700>},
    {"actPlanResultLoans", forAll<213>},
    {"actResultLeasing", forAll<214>},
    {"actRating", forAll<1014>},
    {"actGoodsFlow", forAll<121>},
    {"actFactMoneyFlow", forAll<FactMoneyFlow>},
    {"actBusinessResult", forAll<109>},
    {"actEVA", forAll<1065>},
    {"actTaxRisk", forAll<1087>},
    {"actEffectGUP", forAll<1030>},
    {"actEffecAO", forAll<1040>},
    {"actNDS", forAll<156>},
    {"actUserRatings", forAll<410>},
    {"actLoanReserv", forAll<420>},
};

} // namespace

std::span<const AnalysisCommand> analysisCommands() { return analyses; }
