#pragma once

#include "tests/model/TestPlan.h"

#include "model/plan/materials/PlanMatResItem.h"

// A plan of production with four quarters, to which the tests add products and materials.
class MaterialPlan : public testing::Test, public TestPlan {
protected:
    static constexpr int Kilogram = 166, Tonne = 168; // units of measure

    MaterialPlan() : TestPlan({PeriodKind::Quarter, 4, QDate(2012, 1, 1)})
    {
        qputenv("TARVIK_DATA", TEMPLATES "/.."); // where the units are named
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

    void buyFor(TVyrItem &target, const Numbers &quantities, const Numbers &sums)
    {
        enter(target, Material::OnlySupplierQuantity, quantities);
        enter(target, Material::OnlySupplierSum, sums);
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
};
