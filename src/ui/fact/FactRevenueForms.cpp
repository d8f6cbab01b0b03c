#include "FactViews.h"

#include "base/Shell.h"
#include "model/economy/revenue/GoodsItem.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/names/Options.h"
#include "model/names/RevenueRows.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/Aggregation.h"
#include "ui/economy/DialogSections.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/economy/ProductTable.h"

using namespace Qt::StringLiterals;

namespace {

// Typed opening stocks have no cursor of their own; this clears those of the current period.
ViewButton clearsOpeningStocks()
{
    const auto run = [](TPrimaryGridForm &form) {
        const int before = form.table().periodAt(form.current().column) - 1;
        TProject &project = form.GetProject();
        if (form.shell().ConfirmYesNo(u"Удалить остатки на начало текущего периода?"_s))
            project.command([&] { project.GainTotalItem()->ClearPeriodData(ProductCode::Stock, before, before); });
    };
    const auto areTyped = [](const TPrimaryGridForm &form) {
        return form.table().periodAt(form.current().column) == 1
            || !form.GetProject().hasOption(Option::CalculatedProductStocks);
    };
    return {.text = u"Удаление остатков по периоду"_s, .run = run, .enabled = isWritable, .offered = areTyped};
}

// A group's stock is that of all its rows, so they are worked out together.
TVyrItem &topGroupOf(TVyrItem &row)
{
    return row.parent()->HasEcoFlag(EcoFlag::Total) ? row : topGroupOf(*row.parent());
}

void addTypedStocks(TableSpec &table, const TProject &project, const QString &switchText)
{
    table.menu << clearsOpeningStocks();
    addStockSwitch(table, project, {Option::CalculatedProductStocks, switchText, topGroupOf});
}

TableSpec netRevenue(const ViewContext &c, const QString &nameCaption)
{
    TableSpec t = threeFactors(requireRow(c.project, TotalRow::Revenue), nameCaption, u"Чистая выручка"_s);
    t.features |= Feature::UnitColumn | Feature::Charts;
    addReportLines(t, c.project, {FactRevenueRow::ByReport, FactRevenueRow::Difference});
    return t;
}

void addRevenueCommands(TableSpec &table, const char *className, const QString &insert, const QString &remove)
{
    RowCommands commands = gainCommands(className, u"Изменение характеристик..."_s, insert, remove);
    commands.changeHint = u"Изменение названия, единиц измерения"_s;
    addRowCommands(table, commands);
}

class TFactProductForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = productQuantities(c);
        t.menu.prepend(aggregatesProducts([](TVyrItem &parent, const ItemParams &params) -> TVyrItem & {
            return BuildNewItem(parent, {"TFactProductItem"}, params);
        }));
        RowCommands commands = gainCommands("TFactProductItem", u"Изменение характеристик продукции ..."_s,
            u"Добавление вида продукции ..."_s, u"Удаление вида продукции ..."_s);
        commands.changeHint = u"Изменение названия продукции, единиц измерения"_s;
        addRowCommands(t, commands);
        addTypedStocks(t, c.project, u"Автоматический пересчет остатков продукции"_s);
        return t;
    }
};

class TIOFactProductGainForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = netRevenue(c, u"Виды продукции"_s);
        showQuantityOnly(t, View::FactProducts);
        addRevenueCommands(t, "TFactProductItem", u"Добавление вида продукции..."_s, u"Удаление вида продукции..."_s);
        return t;
    }
};

class TIOFactServiceGainForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = netRevenue(c, u"Виды услуг"_s);
        t.dragging = betweenGroups();
        t.menu =
            QList{sumsQuantities(*t.head->from), sumsGroupQuantities(u"Однородная группа услуг"_s), gap()} + t.menu;
        addRevenueCommands(t, "TFactServiceItem", u"Добавление вида услуг..."_s, u"Удаление вида услуг..."_s);
        return t;
    }
};

class TFactOtherGainForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = simpleRevenue(c, "TFactSimpleGainItem", u"Чистая выручка"_s);
        addReportLines(t, c.project, {FactRevenueRow::ByReport, FactRevenueRow::Difference});
        return t;
    }
};

class TIOFactGoodsForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    QString baseName() const override { return u"Закупка и реализация товаров"_s; }
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = goodsQuantities(c);
        RowCommands commands = gainCommands("TFactGoodsItem", u"Изменение характеристик товара ..."_s,
            u"Добавление товара ..."_s, u"Удаление товара ..."_s);
        commands.changeHint = u"Изменение названия товара, единиц измерения"_s;
        addRowCommands(t, commands);
        addTypedStocks(t, c.project, u"Автоматический пересчет остатков товаров"_s);
        return t;
    }
};

class TIOBuyCostForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = threeFactors(requireRow(c.project, TotalRow::Revenue), u"Виды товаров"_s,
            u"Закупочная стоимость реализованных товаров, всего"_s);
        setCodes(t.columns, {GoodsCode::PurchaseSum, EcoCode::Quantity, GoodsCode::PurchasePrice});
        showQuantityOnly(t, View::FactGoods);
        t.features |= Feature::UnitColumn | Feature::Charts;
        return t;
    }
};

class TIOFactGoodsGainForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = netRevenue(c, u"Виды товаров"_s);
        showQuantityOnly(t, View::FactGoods);
        return t;
    }
};

} // namespace

void registerFactRevenueViews()
{
    RegisterViewClass<TFactProductForm>(View::FactProducts);
    RegisterViewClass<TIOFactProductGainForm>(View::FactRevenue);
    RegisterViewClass<TIOFactServiceGainForm>(View::FactServiceRevenue);
    RegisterViewClass<TFactOtherGainForm>(View::FactOtherRevenue);
    RegisterViewClass<TIOFactGoodsForm>(View::FactGoods);
    RegisterViewClass<TIOBuyCostForm>(View::FactGoodsCost);
    RegisterViewClass<TIOFactGoodsGainForm>(View::FactGoodsRevenue);
}
