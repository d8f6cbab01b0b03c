#include "PlanMaterialForms.h"

#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/partners/PartnerLinks.h"
#include "model/plan/services/ServiceMaterialItems.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/CostDialogs.h"
#include "ui/economy/CostTable.h"
#include "ui/economy/EcoTables.h"
#include "ui/materials/MaterialCommands.h"
#include "ui/materials/MaterialDialogs.h"
#include "ui/materials/MaterialsForm.h"

using namespace Qt::StringLiterals;

namespace {

bool hasSuppliers(const TVyrItem &row, const Cell &cell)
{
    return leaf(row, cell) && partnerLinksOf(row, RowGroup::Suppliers);
}

bool bearsExcise(const TVyrItem &row, const Cell &cell)
{
    return hasSuppliers(row, cell) && partnerLinksOf(row, RowGroup::Suppliers)->terms().partnersBearExcise();
}

class TIOPlanMatResourcesForm final : public TIOMatResourcesForm {
public:
    using TIOMatResourcesForm::TIOMatResourcesForm;

protected:
    void addTo(TableSpec &t, PageNumber page) const override
    {
        const int suppliers = page == QuantityPage ? View::MaterialSuppliers : View::MaterialSupplierPurchases;
        t.buttons << opensOfRow(suppliers, u"Поставщики"_s, u"Поставщики"_s, hasSuppliers);
        if (page == CostPage) {
            t.buttons << opensOfRow(View::MaterialExcise, u"Акцизы"_s, u"Акцизы"_s, bearsExcise);
            t.exported.title = u"Планируемые затраты на материальные ресурсы"_s;
            return;
        }
        t.menu << gap()
               << transfers(u"Перенос данных в приобретение"_s, Material::UsedQuantity, Material::OnlySupplierQuantity);
        t.exported.title = u"План приобретения и расхода материальных ресурсов (количество)"_s;
    }
};

// Those who render services keep their materials in money alone.
class TIOMatResStorageForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = openingValues(requireRow(c.project, CostRow::Materials), {},
            u"Запасы материальных ресурсов на складе"_s, {{u"Стоимость"_s, Material::StockSum}});
        t.exported.sheetName = u"Запасы_ресурсов_начало"_s;
        if (c.project.makesProducts()) {
            t.columns.insert(t.columns.begin(), quantityColumn(u"Количество"_s, Material::StockQuantity));
            t.features |= Feature::UnitColumn;
            t.look = materialLook;
            t.menu = materialGroupCommands();
        } else {
            t.look = serviceMaterialLook;
            t.entry.offersPeriod = false;
        }
        addRowCommands(t, c.project.makesProducts() ? materialCommands(c.project) : serviceMaterialCommands());
        return t;
    }
};

// Only the proceeds are entered here; the quantities sold stand in the window of the materials.
class TMaterialsSaleForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        const auto kindWithoutLoss = [](const TVyrItem &row, const Cell &cell) {
            const bool isLoss = cell.code == Material::SaleResult && row.GetData(cell.period, cell.code) <= Fixed();
            return isLoss ? Kind::None : ownKind(row, cell);
        };
        TVyrItem &total = requireRow(c.project, CostRow::Materials);
        TableSpec t = oneColumn(total, u"Наименование материальных ресурсов"_s);
        t.head.reset();
        t.columns = {{.caption = u"Выручка от реализации"_s, .code = Material::SaleProceeds, .kind = kindWithoutLoss},
            {.caption = u"Реализовано по балансовой стоимости"_s,
                .code = Material::SoldWithTaxes,
                .editable = never,
                .enteredIn = View::Materials}};
        t.foot = {{.from = &total,
            .take = Take::Row,
            .caption = u"Доход от реализации"_s,
            .codes = {Material::SaleResult, Cell::Name}}};
        t.look = materialLook;
        t.features |= Feature::Charts;
        t.chart.takesWholeRow = true;
        t.exported.sheetName = u"Реализация матресурсов"_s;
        return t;
    }
};

} // namespace

RowLook serviceMaterialLook(const TVyrItem &row, const Cell &cell)
{
    RowLook look = ecoLook(row, cell);
    look.underlined = isEnteredByNorms(row);
    look.bold = row.HasEcoFlag(EcoFlag::Group);
    look.ink = look.bold ? CellLook::Ink::Heading : look.ink;
    return look;
}

RowCommands serviceMaterialCommands()
{
    const auto newRow = [](const TVyrItem &) {
        return NewRow{TServiceMatExpenseItem::ClassName, {EcoFlag::SumOnly, EcoFlag::Material}};
    };
    const auto parentOf = [](const TVyrItem &place) { return place.IsStandard() ? nullptr : place.parent(); };
    return {.newRow = newRow,
        .dialog = serviceMaterialDialog,
        .rules = {.parentOf = parentOf, .parentLevels = 1},
        .change = u"Изменение характеристик статьи ..."_s};
}

void registerPlanMaterialViews()
{
    RegisterViewClass<TIOPlanMatResourcesForm>(View::Materials);
    RegisterViewClass<TIOMatResStorageForm>(View::MaterialStocks);
    RegisterViewClass<TMaterialsSaleForm>(View::MaterialSales);
}
