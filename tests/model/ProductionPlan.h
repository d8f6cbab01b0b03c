#pragma once

#include "loans/Plans.h"

#include "model/economy/RowEdits.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/CostRows.h"
#include "model/plan/products/PlanProductItem.h"

// The same plan with its options, over other periods.
inline Owned<TProject> changedPlan(TProject &plan, const PlanShape &shape)
{
    ProjectCreateStruct wishes;
    plan.AskParam(wishes);
    wishes.FromTime = shape.start.addMonths(monthsPerPeriod(shape.kind));
    wishes.ToTime = shape.start.addMonths(monthsPerPeriod(shape.kind) * shape.periods);
    return createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = &plan},
        wishes, &statementHost());
}

// A plan of production that a test fills as the windows would: each step is one command.
class ProductionPlan {
public:
    explicit ProductionPlan(Owned<TProject> variant) : plan(std::move(variant)) { }
    explicit ProductionPlan(int periods = 1, PeriodKind kind = PeriodKind::Quarter, QDate start = QDate(2013, 1, 1)) :
        ProductionPlan(newPlan({kind, periods, start}))
    {
    }

    TVyrItem &row(RowKey key) const { return requireRow(*plan, key); }
    TPlanProductItem &same(const TPlanProductItem &product) const
    {
        return dynamic_cast<TPlanProductItem &>(row({Family::Revenue, product.GetGroupNo(), product.GetIdentNo()}));
    }

    TVyrItem &insert(TVyrItem &parent, const char *className, const ItemParams &params)
    {
        TVyrItem *made = nullptr;
        plan->command([&] { made = &insertRow(parent, QString::fromLatin1(className), params); });
        return *made;
    }
    TPlanProductItem &addProduct(const char *name, EcoSet flags = {}, Valuation valuation = Valuation::None,
        TVyrItem *group = nullptr, std::uint32_t options = 0)
    {
        return static_cast<TPlanProductItem &>(
            insert(group ? *group : row(RevenueRow::Total), TPlanProductItem::ClassName,
                {.name = QString::fromUtf8(name),
                    .flags = flags.with({EcoFlag::CommonUnit}),
                    .options = options,
                    .valuation = int(valuation),
                    .vatRate = Fixed::whole(18)}));
    }
    TVyrItem &addMaterial(const char *name, RowKey group = CostRow::RawMaterials)
    {
        return insert(row(group), "TMatResourcesItem",
            {.name = QString::fromUtf8(name),
                .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit},
                .vatRate = Fixed::whole(18)});
    }
    TVyrItem &addStaff(RowKey group = CostRow::DirectWages)
    {
        return insert(row(group), group == CostRow::DirectWages ? "TVarExpenseItem" : "TExpensesItem",
            {.name = QStringLiteral("Работники"),
                .flags = EcoSet{EcoFlag::Leaf, EcoFlag::Staff, EcoFlag::OutsideVatBase, EcoFlag::AtEndOfInterval,
                    EcoFlag::CommonUnit}});
    }

    void set(TVyrItem &target, int code, const Numbers &values, int first = 1)
    {
        enter(*plan, target, code, values, first);
    }
    void setAll(TVyrItem &target, int code, double value)
    {
        set(target, code, Numbers(std::size_t(target.lastPeriod()), value));
    }
    void setOverheads(const Numbers &values) { set(row(CostRow::ThirdPartyServices), EcoCode::Sum, values); }

    void sell(TPlanProductItem &product, const Numbers &made, const Numbers &sold, const Numbers &prices)
    {
        set(product, ProductCode::Produced, made);
        set(product, ProductCode::OnlyCustomerQuantity, sold);
        set(product, ProductCode::OnlyCustomerPrice, prices);
    }
    void buy(TVyrItem &material, const Numbers &quantities, const Numbers &prices)
    {
        set(material, Material::OnlySupplierQuantity, quantities);
        set(material, Material::OnlySupplierPrice, prices);
    }
    void setOpeningStock(TVyrItem &stock, double quantity, double value)
    {
        const auto *product = dynamic_cast<const TPlanProductItem *>(&stock);
        set(stock, product ? int(ProductCode::Stock) : int(Material::StockQuantity), {quantity}, 0);
        set(stock,
            !product                       ? int(Material::StockSum)
                : product->IsSemiProduct() ? ProductCode::SemiCost
                                           : ProductCode::StockValue,
            {value}, 0);
    }

    // Of a material, of wages or of a product that goes into others.
    static NormList &normsOf(TVyrItem &resource)
    {
        auto *product = dynamic_cast<TPlanProductItem *>(&resource);
        return product ? *product->consumers() : *dynamic_cast<TExpensesItem &>(resource).MasterList();
    }
    Norm &setNorm(TVyrItem &resource, TPlanProductItem &product, double amount)
    {
        Norm *norm = nullptr;
        plan->command([&] {
            norm = &normsOf(resource).ensure(product);
            for (int period = 1; period <= product.lastPeriod(); ++period)
                norm->SetValue(period, NormValue::Entered, amount);
        });
        return *norm;
    }
    void setConsumption(Norm &norm, int period, double amount)
    {
        plan->command([&] { norm.SetValue(period, NormValue::UsedQuantity, amount); });
    }

    std::vector<int> problems(std::initializer_list<int> families = {Family::Revenue, Family::Costs}) const
    {
        std::vector<int> ids;
        for (int family : families) {
            for (const TErrorList *list : {&plan->family(family)->errors, &plan->family(family)->warnings})
                std::ranges::transform(*list, std::back_inserter(ids), &TErrorItem::MessageID);
        }
        std::ranges::sort(ids);
        return ids;
    }

    Owned<TProject> plan;
};
