#include "TradeForms.h"

#include "GoodsDialog.h"

#include "model/names/CostRows.h"
#include "model/plan/trade/PlanGoodsItems.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/economy/ProductTable.h"
#include "ui/economy/StaffTable.h"
#include "ui/plan/costs/PlannedCosts.h"

using namespace Qt::StringLiterals;

namespace {

QString goodsCaption() { return u"Виды товаров"_s; }

ViewButton opensCustomers(int viewKind)
{
    return opensOfRow(viewKind, u"Покупатели"_s, u"Реализация товаров покупателям"_s, leaf);
}

ViewButton opensSuppliers(int viewKind)
{
    return opensOfRow(viewKind, u"Поставщики"_s, u"Приобретение товаров у поставщиков"_s, leaf);
}

// What is bought or sold, in money.
TableSpec goodsTurnover(const ViewContext &c, const QString &total, const std::vector<RowInt> &codes)
{
    TableSpec t = threeFactors(requireRow(c.project, TotalRow::Revenue), goodsCaption(), total);
    setCodes(t.columns, codes);
    showQuantityOnly(t, View::Goods);
    t.features |= Feature::UnitColumn | Feature::Charts;
    return t;
}

class TIOPlanGoodsForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = goodsQuantities(c);
        dropCommand(t, clearsPeriod());
        t.buttons << opensSuppliers(View::GoodsSuppliers) << opensCustomers(View::GoodsCustomers);
        addRowCommands(t, goodsCommands());
        return t;
    }
};

class TBuyGoodsForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = goodsTurnover(c, u"Контрактная стоимость приобретаемых товаров, всего"_s,
            {OnlyPartnerCode::BoughtSum, GoodsCode::BoughtQuantity, OnlyPartnerCode::BoughtPrice});
        t.buttons << opensSuppliers(View::GoodsSupplierPurchases);
        return t;
    }
};

class TSaleGoodsForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = goodsTurnover(c, u"Выручка от продажи товаров, всего"_s,
            {OnlyPartnerCode::SoldSum, EcoCode::Quantity, OnlyPartnerCode::SoldPrice});
        t.buttons << opensCustomers(View::GoodsCustomerSales);
        return t;
    }
};

class TIOGoodsStorageForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t =
            openingValues(requireRow(c.project, TotalRow::Revenue), goodsCaption(), u"Запас товаров на складе"_s,
                {quantityColumn(u"Количество"_s, GoodsCode::Stock), {u"Стоимость"_s, PlanGoodsCode::StockValue}});
        t.features |= Feature::UnitColumn;
        t.menu = {sumsGroupQuantities(u"Однородная группа товаров"_s)};
        t.exported.sheetName = u"Запасы_товаров_начало"_s;
        addRowCommands(t, goodsCommands());
        return t;
    }
};

class TfmGoodsLoss final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    QString baseName() const override
    {
        return GetProject().isFact ? u"Потери при хранении товаров на складе"_s : TIOEcoForm::baseName();
    }
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t =
            quantities(requireRow(c.project, TotalRow::Revenue), {}, {}, {quantityColumn(QString(), GoodsCode::Lost)});
        t.head.reset();
        return t;
    }
};

class TIOTradeExpensesForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = plannedCosts(requireRow(c.project, CostRow::TradeCosts));
        addRowCommands(t, plannedCostCommands([](const TVyrItem &) { return "TOneDataCostItem"; }));
        return t;
    }
};

class TTradeSalaryForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override { return staffTable(c, {"TCostItem", "TCostItem"}); }
};

} // namespace

void registerTradeViews()
{
    RegisterViewClass<TIOPlanGoodsForm>(View::Goods);
    RegisterViewClass<TBuyGoodsForm>(View::GoodsPurchases);
    RegisterViewClass<TSaleGoodsForm>(View::GoodsSales);
    RegisterViewClass<TIOGoodsStorageForm>(View::GoodsStocks);
    RegisterViewClass<TfmGoodsLoss>(View::GoodsLosses);
    RegisterViewClass<TIOTradeExpensesForm>(View::TradeCosts);
    RegisterViewClass<TTradeSalaryForm>(View::TradeStaff);
}
