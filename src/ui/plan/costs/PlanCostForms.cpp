#include "PlannedCosts.h"

#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/economy/StaffTable.h"

using namespace Qt::StringLiterals;

namespace {

class TIOPlanExpensesForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t =
            plannedCosts(requireRow(c.project, CostRow::Total), u"Затраты на производство и реализацию, всего"_s);
        addVariableCostNorms(t, u"Нормы расхода для прочих переменных затрат"_s);
        RowCommands commands = plannedCostCommands(classUnder);
        commands.canInsert = takesPlannedCosts;
        addRowCommands(t, commands);
        return t;
    }

private:
    static const char *classUnder(const TVyrItem &parent)
    {
        if (parent.id() == CostRow::OtherVariable.id())
            return "TVarExpenseItem";
        return parent.id() == CostRow::Commercial.id() ? "TCommercialItem" : "TExpensesItem";
    }
};

class TIOPlanSalaryForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = staffTable(
            c, {.direct = "TVarExpenseItem", .overhead = c.project.makesProducts() ? "TExpensesItem" : "TCostItem"});
        addLabourNorms(t, c.project);
        return t;
    }
};

} // namespace

void registerPlanCostViews()
{
    RegisterViewClass<TIOPlanExpensesForm>(View::Costs);
    RegisterViewClass<TIOPlanSalaryForm>(View::Staff);
}
