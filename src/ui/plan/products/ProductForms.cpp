#include "ProductForms.h"

#include "ProductDialog.h"
#include "SemiProductNormsForm.h"

#include "model/plan/products/PlanProductItem.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/economy/ProductTable.h"

using namespace Qt::StringLiterals;

namespace {

const QString ProductsCaption = u"Виды продукции"_s;

const TPlanProductItem *singleProduct(const TVyrItem &row)
{
    const auto *product = dynamic_cast<const TPlanProductItem *>(&row);
    return product && !product->isGroup() ? product : nullptr;
}

RowBool productThat(bool (TPlanProductItem::*test)() const)
{
    return [test](const TVyrItem &row, const Cell &) { return singleProduct(row) && (singleProduct(row)->*test)(); };
}

class TPlanProductForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = productQuantities(c);
        dropCommand(t, clearsPeriod());
        t.buttons << opensOfRow(View::ProductCustomers, u"Покупатели"_s, u"Реализация продукции покупателям"_s, leaf);
        if (c.project.GetOptionH()) {
            t.buttons << opensOfRow(View::SemiProductNorms, u"Рп"_s, u"Расход полуфабрикатов"_s,
                productThat(&TPlanProductItem::IsSemiProduct));
            t.entry.explain([](const TVyrItem &row, const Cell &cell) {
                const bool isUse = cell.code == ProductCode::UsedAsSemi && singleProduct(row);
                return isUse ? u"Рассчитывается по нормам: нажмите \"Рп\""_s : QString();
            });
        }
        if (c.project.GetOptionZ())
            t.buttons << opensPercentages();
        t.menu = QList{aggregatesProducts(buildGroup), gap()} + t.menu;
        addRowCommands(t, productCommands());
        return t;
    }

private:
    static ViewButton opensPercentages()
    {
        ViewButton button = opens(View::WorkInProgress, u"%"_s, u"Процент в незавершенном производстве"_s);
        button.enabled = onRowThat([](const TVyrItem &row) { return row.CanStoreValue(1, ProductCode::WipPercent); });
        return button;
    }

    static TVyrItem &buildGroup(TVyrItem &parent, const ItemParams &params)
    {
        return BuildNewItem(parent, {TPlanProductItem::ClassName}, params);
    }
};

class TIOSaleForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = threeFactors(requireRow(c.project, TotalRow::Revenue), ProductsCaption);
        if (c.project.GetPlanKind() != ProjectCreateStruct::StrategicPlan)
            setCodes(t.columns, {ProductCode::OnlyCustomerSum, EcoCode::Quantity, ProductCode::OnlyCustomerPrice});
        t.columns[EcoColumn::Quantity].editable = never;
        t.columns[EcoColumn::Quantity].enteredIn = View::Production;
        t.features |= Feature::UnitColumn;
        if (!c.project.GetOptionE()) {
            t.buttons << opensOfRow(
                View::CustomerExcise, u"Акцизы"_s, u"Акцизы"_s, productThat(&TPlanProductItem::GetExcisable));
        }
        t.buttons << opensOfRow(
            View::ProductCustomerSales, u"Покупатели"_s, u"Планирование выручки по покупателям"_s, leaf);
        t.exported.titleSuffix = u" (стоимость, количество, цена)"_s;
        addRowCommands(t, productCommands());
        return t;
    }
};

class TIOProductStorageForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        const bool hasSemiProducts = c.project.GetOptionH();
        std::vector<SubColumn> columns = {quantityColumn(u"Количество остатков"_s, ProductCode::Stock),
            {u"Себестоимость готовой продукции"_s, ProductCode::StockValue}};
        if (hasSemiProducts)
            columns.push_back({u"Себестоимость полуфабрикатов"_s, ProductCode::SemiCost});
        if (c.project.GetOptionZ()) {
            columns.push_back({hasSemiProducts ? u"Прочие затраты в незавершенном производстве"_s
                                               : u"Затраты в незавершенном производстве"_s,
                ProductCode::InProgress});
        }
        TableSpec t = openingValues(
            requireRow(c.project, TotalRow::Revenue), ProductsCaption, u"По продукции в целом"_s, columns);
        t.features |= Feature::UnitColumn;
        t.menu = {sumsGroupQuantities(u"Однородная группа продукции"_s)};
        t.exported.sheetName = u"Запасы_продукции_начало"_s;
        addRowCommands(t, productCommands(u"Изменение характеристик ..."_s));
        return t;
    }
};

class TNZPPercentForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TVyrItem &total = requireRow(c.project, TotalRow::Revenue);
        TableSpec t = oneColumn(total, ProductsCaption);
        t.head.reset();
        t.rows = {{.from = &total, .below = productsByPercent}};
        t.columns = {{.code = ProductCode::WipPercent}};
        t.features.setFlag(Feature::Outline, false);
        t.entry.refusal = [](const TVyrItem &, const Cell &, Fixed percent) {
            const bool fits = percent >= Fixed() && percent <= Fixed::whole(100);
            return fits ? QString() : u"Значение должно быть от 0 до 100"_s;
        };
        t.exported.sheetName = u"Процент в НЗП"_s;
        return t;
    }

private:
    static std::vector<TVyrItem *> productsByPercent(const TVyrItem &group)
    {
        std::vector<TVyrItem *> rows;
        std::ranges::copy_if(productsBelow(group), std::back_inserter(rows), &TPlanProductItem::hasWipByPercent);
        return rows;
    }
};

} // namespace

void registerProductViews()
{
    RegisterViewClass<TPlanProductForm>(View::Production);
    RegisterViewClass<TIOSaleForm>(View::Sales);
    RegisterViewClass<TIOProductStorageForm>(View::ProductStocks);
    RegisterViewClass<TNZPPercentForm>(View::WorkInProgress);
    RegisterViewClass<TfmSemiProductNormatives>(View::SemiProductNorms);
}
