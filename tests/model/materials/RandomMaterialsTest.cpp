#include "MaterialPlan.h"

#include "tests/model/forecast/Seeds.h"

#include <random>

namespace {

constexpr int comparedCodes[] = {EcoCode::Sum, Material::UsedQuantity, Material::BoughtSum, Material::SoldAtCost,
    Material::StockSum, Material::StockQuantity, Material::ExciseInStock, EcoCode::ReportedSum};

class RandomMaterials : public MaterialPlan, public testing::WithParamInterface<std::uint32_t> {
protected:
    int below(int end) { return int(random() % std::uint32_t(end)); }

    std::vector<TMatResourcesItem *> materials() const
    {
        std::vector<TMatResourcesItem *> found;
        for (TVyrItem *any : row(CostRow::Materials).GetFamily()->rows()) {
            if (auto *bought = dynamic_cast<TMatResourcesItem *>(any))
                found.push_back(bought);
        }
        return found;
    }

    static Numbers sumsOf(TMatResourcesItem &target) // that are entered
    {
        Numbers sums;
        for (int period = 0; period <= target.lastPeriod(); ++period) {
            const TPartnerLinksObject &suppliers = *target.GetPartnerLinks(0);
            for (Fixed sum :
                {suppliers.GetData(period, Material::BoughtSum), target.GetData(period, Material::StockSum),
                    target.GetData(period, Material::UsedSum), target.GetData(period, Material::SoldAtCost)})
                sums.push_back(double(sum.toReal()));
        }
        return sums;
    }

    void typeInto(TMatResourcesItem &target)
    {
        constexpr int typed[] = {Material::OnlySupplierSum, Material::OnlySupplierQuantity, Material::UsedQuantity,
            Material::UsedSum, Material::SoldQuantity, Material::SoldAtCost, Material::StockSum,
            Material::StockQuantity, Material::ExciseToSuppliers};
        const int period = below(5), code = typed[below(int(std::size(typed)))];
        if (target.CanStoreValue(period, code)) {
            const Numbers before = sumsOf(target);
            target.SetData(period, code, Fixed::whole(below(1000)));
            if (target.NormsInMoney() && target.GetValueKind(code) == Kind::Quantity) {
                EXPECT_EQ(sumsOf(target), before) << "code " << code;
            }
        }
        if (!target.norms().empty())
            target.norms().begin()[below(target.norms().size())]->SetValue(period, NormValue::Entered, below(90) / 7.0);
    }

    void edit(TMatResourcesItem &target)
    {
        auto &group = dynamic_cast<TExpensesItem &>(row(CostRow::RawMaterials));
        switch (below(20)) {
        case 0: material({}, MaterialOption::ExciseOffset, target.CanInsertChild() ? &target : nullptr); break;
        case 1: material(Entry(below(3)), below(2) ? MaterialOption::InMoney : MaterialOption::ExciseInCost); break;
        case 2: return target.branches().empty() ? deleteRow(target) : void();
        case 3: return group.SetInTotal(Entry(below(3)));
        case 4: return group.SetNormsInMoney(below(2));
        case 5: return target.SetEcoFlags({EcoFlag::OwnEntry}, below(2));
        case 6: return target.SetNewUnitValue(below(2) ? Kilogram : Tonne, 2);
        default: typeInto(target);
        }
    }

    std::mt19937 random{GetParam()};
};

} // namespace

TEST_P(RandomMaterials, TotalsAfterEachEditAreThoseOfAFullCalculation)
{
    product({10, 0, 30, 40});
    product({5, 6, 7, 8});
    for (int step = 0; step < 200; ++step) {
        if (materials().empty())
            material();
        plan->command([&] { edit(*materials()[std::size_t(below(int(materials().size())))]); });
        if (step % 4 != 0)
            continue;
        const TestPlan opened = reopened();
        for (const TVyrItem *total : {&row(CostRow::Materials), &row(CostRow::RawMaterials)}) {
            const TVyrItem &read = *opened->findRow({Family::Costs, total->GetGroupNo(), total->GetIdentNo()});
            for (int code : comparedCodes)
                ASSERT_EQ(amounts(read, code), amounts(*total, code)) << "step " << step << ", code " << code;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(AnySeed, RandomMaterials, testing::ValuesIn(seeds(3)));
