#pragma once

#include "tests/model/loans/Plans.h"

#include "model/economy/RowEdits.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/names/CostRows.h"
#include "model/plan/materials/PlanMatResItem.h"

// A plan of production with four quarters, to which the tests add products and materials.
class MaterialPlan : public testing::Test {
protected:
    static constexpr int Kilogram = 166, Tonne = 168; // units of measure

    MaterialPlan() { qputenv("TARVIK_DATA", TEMPLATES "/.."); } // where the units are named

    TVyrItem &row(RowKey key) const { return requireRow(*plan, key); }

    template<class Row = TVyrItem> Row &add(TVyrItem &parent, const char *className, ItemParams params)
    {
        TVyrItem *made = nullptr;
        plan->command([&] { made = &insertRow(parent, QString::fromLatin1(className), params); });
        return dynamic_cast<Row &>(*made);
    }
    TVyrItem &product(const Numbers &output, TVyrItem *group = nullptr)
    {
        TVyrItem &made = add(group ? *group : *plan->GainTotalItem(), "TPlanProductItem",
            {.name = QStringLiteral("Стол"), .flags = EcoSet{EcoFlag::CommonUnit}});
        enter(made, ProductCode::Produced, output);
        return made;
    }
    // Without a way of entering its costs it follows its parent.
    TMatResourcesItem &material(std::optional<Entry> entry = {}, std::uint32_t options = 0, TVyrItem *group = nullptr)
    {
        const EcoSet flags{EcoFlag::Leaf, EcoFlag::Material, EcoFlag::CommonUnit};
        ItemParams params{.name = QStringLiteral("Сталь"), .flags = entry ? flags.with({EcoFlag::OwnEntry}) : flags};
        params.entry = entry;
        params.unit = Tonne;
        params.vatRate = Fixed::whole(18);
        params.options = options;
        return add<TMatResourcesItem>(group ? *group : row(CostRow::RawMaterials), "TMatResourcesItem", params);
    }

    void enter(TVyrItem &target, int code, const Numbers &values, int first = 1)
    {
        ::enter(*plan, target, code, values, first);
    }
    void stock(TVyrItem &target, double quantity, double value)
    {
        enter(target, Material::StockQuantity, {quantity}, 0);
        enter(target, Material::StockSum, {value}, 0);
    }
    void buy(TVyrItem &target, const Numbers &quantities, const Numbers &sums)
    {
        enter(target, Material::OnlySupplierQuantity, quantities);
        enter(target, Material::OnlySupplierSum, sums);
    }
    void setNorm(TExpensesItem &resource, TVyrItem &user, const Numbers &values)
    {
        plan->command([&] {
            int period = 0;
            for (double value : values)
                resource.MasterList()->ensure(user).SetValue(++period, NormValue::Entered, value);
        });
    }

    // The messages of a row, each as its number and period.
    using Problems = std::vector<std::pair<int, int>>;
    static Problems problemsOf(const TVyrItem &target, TErrorList TFamily::*list = &TFamily::errors)
    {
        Problems found;
        for (const TErrorItem &problem : target.GetFamily()->*list) {
            if (ItemId::of(problem.GroupNo, problem.IdentNo) == target.id())
                found.emplace_back(problem.MessageID, problem.DateIndex);
        }
        return found;
    }

    Owned<TProject> plan = newPlan({PeriodKind::Quarter, 4, QDate(2012, 1, 1)});
};
