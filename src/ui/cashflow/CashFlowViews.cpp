#include "CashFlowViews.h"

#include "IOFactMoneyFlowForm.h"

#include "model/cashflow/InpBudgetFamily.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

// Payments to the three budgets, and receipts from them.
class TIOFactBudgetForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        return {.family = Family::Budget,
            .nameCaption = GetViewName(),
            .rows = {{.from = &requireRow(c.project, BudgetRow::ToBudget), .take = Take::Tree},
                {.from = &requireRow(c.project, BudgetRow::FromBudget), .take = Take::Tree}},
            .columns = {{u"Федеральный бюджет"_s, BudgetCode::Federal},
                {u"Региональный бюджет"_s, BudgetCode::Regional}, {u"Муниципальный бюджет"_s, BudgetCode::Municipal}},
            .features = Feature::Outline,
            .menu = dataCommands()};
    }
};

} // namespace

void registerCashFlowViews()
{
    RegisterViewClass<TIOFactMoneyFlowForm>(View::CashFlow);
    RegisterViewClass<TIOFactBudgetForm>(View::Budget);
}
