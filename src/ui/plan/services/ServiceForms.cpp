#include "ServiceForms.h"

#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/plan/services/PlanRevenueItems.h"
#include "model/plan/services/ServiceMaterialItems.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/CostDialogs.h"
#include "ui/economy/CostTable.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/economy/ProductTable.h"
#include "ui/economy/StaffTable.h"
#include "ui/plan/costs/PlannedCosts.h"
#include "ui/plan/materials/PlanMaterialForms.h"

using namespace Qt::StringLiterals;

namespace {

bool isServicePlan(const TVyrItem &row) { return row.variant()->GetEntType() == Activity::Services; }

class TIOPlanServiceGainForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TVyrItem &total = requireRow(c.project, TotalRow::Revenue);
        TableSpec t = threeFactors(total, u"Виды услуг"_s);
        setCodes(t.columns, {OnlyPartnerCode::SoldSum, OnlyPartnerCode::SoldQuantity, OnlyPartnerCode::SoldPrice});
        t.features |= Feature::UnitColumn | Feature::Charts;
        t.dragging = betweenGroups();
        t.buttons << opensOfRow(
            View::ServiceCustomers, u"Потребители"_s, u"Планирование выручки по потребителям"_s, leaf);
        t.menu = QList{sumsQuantities(total), sumsGroupQuantities(u"Однородная группа услуг"_s), gap()} + t.menu;
        RowCommands commands = gainCommands(TPlanServiceItem::ClassName, u"Изменение характеристик ..."_s,
            u"Добавление вида услуг ..."_s, u"Удаление вида услуг ..."_s);
        commands.changeHint = u"Изменение характеристик услуги (название, единица измерения и т.п.)"_s;
        addRowCommands(t, commands);
        return t;
    }
};

class TPlanOtherGainForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = simpleRevenue(c, TPlanSimpleGainItem::ClassName, u"Чистая выручка"_s);
        t.columns.front().code = OnlyPartnerCode::SoldSum;
        return t;
    }
};

// The materials of services have a window of their own. Those of other activity are entered here, as purchases.
class TIOServExpensesForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    QString baseName() const override
    {
        return GetProject().entType == Activity::Services ? TIOEcoForm::baseName() : u"Планируемые затраты"_s;
    }
    TableSpec describe(const ViewContext &c) const override
    {
        const bool serves = c.project.entType == Activity::Services;
        TableSpec t = plannedCosts(
            requireRow(c.project, CostRow::Total), serves ? u"Себестоимость оказанных услуг"_s : QString());
        t.rows.front().opens = [opens = t.rows.front().opens](const TVyrItem &row, const Cell &cell) {
            return isOverheadStaff(row) || (opens(row, cell) && !row.HasEcoFlag(EcoFlag::Material));
        };
        t.columns.front().code = [](const TVyrItem &row) {
            return row.parentId() == CostRow::Materials.id() ? int(OnlyPartnerCode::BoughtSum) : int(EcoCode::Sum);
        };
        if (serves)
            addVariableCostNorms(t, u"Расход прочих переменных затрат по видам работ, услуг"_s);
        RowCommands commands = plannedCostCommands(classUnder);
        commands.canInsert = canInsertAt;
        addRowCommands(t, commands);
        return t;
    }

private:
    static bool isOverheadStaff(const TVyrItem &row)
    {
        return row.HasEcoFlag(EcoFlag::Staff) && row.GetGroupNo() == RowGroup::Overheads;
    }

    static const char *classUnder(const TVyrItem &parent)
    {
        if (parent.id() == CostRow::Materials.id())
            return TPlanMatExpenseItem::ClassName;
        return parent.id() == CostRow::OtherVariable.id() && isServicePlan(parent) ? "TVarExpenseItem"
                                                                                   : "TOneDataCostItem";
    }

    static bool canInsertAt(const TVyrItem &row)
    {
        if (isOverheadStaff(row) && !row.IsStandard()) // staff are added in their own window
            return false;
        const bool isMaterial = row.id() == CostRow::Materials.id() || row.parentId() == CostRow::Materials.id();
        return isMaterial ? !isServicePlan(row) : takesPlannedCosts(row);
    }
};

class TPlanSalaryForOtherForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override { return staffTable(c, {"TCostItem", "TCostItem"}); }
};

class TfmMatResForService final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        const QString norms = u"Расход ресурсов по видам работ, услуг"_s;
        TVyrItem &total = requireRow(c.project, CostRow::Materials);

        TableSpec t = oneColumn(total);
        dropCommand(t, clearsPeriod());
        t.columns = {
            {u"Израсходовано на работы/услуги"_s, EcoCode::Sum}, {u"Приобретено"_s, OnlyPartnerCode::BoughtSum}};
        t.look = serviceMaterialLook;
        addStockBand(t,
            {.opening = {Material::StockSum, Cell::Name},
                .closing = {Cell::Name, Material::StockSum},
                .enteredIn = View::MaterialStocks});
        t.features |= Feature::Charts;
        t.chart.takesWholeRow = true;
        addNorms(t, norms);
        t.buttons << opensOfRow(View::ServiceSuppliers, u"Поставщики"_s, u"Поставщики материальных ресурсов"_s, leaf);
        t.menu = QList{offersNorms(norms), changesEntryOf(total), gap()} + t.menu;
        addRowCommands(t, serviceMaterialCommands());

        exportColumnsAsLines(t, {.stock = Material::StockSum, .listed = isClosed});
        return t;
    }

private:
    // An open group leaves the figures to its rows; the total always has them.
    static bool isClosed(const TVyrItem &row, const Cell &)
    {
        return row.IsStandard() || row.branches().empty() || !row.HasMark(View::ServiceMaterials);
    }

    static ViewButton changesEntryOf(TVyrItem &total)
    {
        return {.text = u"Изменение характеристик группы статей ..."_s,
            .run = [&total](TPrimaryGridForm &form) { changeRow(form, total, expenseGroupDialog); },
            .enabled = isWritable};
    }
};

} // namespace

void registerServiceViews()
{
    RegisterViewClass<TIOPlanServiceGainForm>(View::ServiceRevenue);
    RegisterViewClass<TPlanOtherGainForm>(View::OtherRevenue);
    RegisterViewClass<TIOServExpensesForm>(View::ServiceCosts);
    RegisterViewClass<TPlanSalaryForOtherForm>(View::OtherStaff);
    RegisterViewClass<TfmMatResForService>(View::ServiceMaterials);
}
