#include "AssetPlan.h"

#include "model/objects/LoadScope.h"

using namespace Qt::StringLiterals;

namespace {

constexpr auto Existing = AssetOrigin::Existing, Planned = AssetOrigin::Planned, Unfinished = AssetOrigin::Unfinished;

TVyrItem &oldRow(const AssetPlan &plan, int family, const char *rowClass, const ItemParams &params)
{
    auto &row =
        static_cast<TVyrItem &>(plan.project->family(family)->CreateObjectByClassName(QString::fromLatin1(rowClass)));
    row.CreateParam(params);
    return row;
}

// `fill` makes the rows as a file of that version brings them.
template<class Fill> void openAs(int version, const AssetPlan &plan, Fill fill)
{
    plan.project->bulk([&] {
        const LoadScope scope;
        LoadScope::setVersion(version);
        fill();
        plan.project->family(Family::Investments)->Parse();
        plan.assets().Parse();
    });
}

} // namespace

TEST(OldAssetFiles, AnObjectBringsItsOnlySupplierInItsOwnRow)
{
    const AssetPlan plan({PeriodKind::Year, 1});
    const TNewFundsItem &asset = plan.buy(AssetRow::Machinery, 12, {});
    TagWriter head;
    asset.investment()->TItemStub::SaveHeadToStream(head);
    head.WriteInteger(0); // flags
    for (int inColumn : {0, 0, 1000, 0, 0, 100, 10, 0}) {
        head.writeRaw(Fixed());
        head.writeRaw(Fixed::whole(inColumn));
    }
    head.WriteString(u"Пресс");
    head.WriteInteger(0); // help topic
    head.WriteInteger(1); // commissioned
    head.WriteString(u"C"); // by import
    head.WriteInteger(0);
    head.WriteInteger(0); // scale and currency by their old ids
    head.WriteFloat(1000);

    openAs(8, plan, [&] {
        plan.suppliersOf(asset).remove(*plan.suppliersOf(asset).only());
        TagReader reader(head.bytes());
        asset.investment()->LoadHeadFromStream(reader);
        LoadScope::setVersion(TProject::CurrentFormatVersion); // the other rows are of today
    });
    EXPECT_TRUE(holds(*asset.investment(), InvestCode::ImportVat, {198}));
    EXPECT_TRUE(holds(asset, AssetCode::Cost, {1110}));
    EXPECT_EQ(plan.suppliersOf(asset).only()->moneyUnit().scale, 1000);
}

TEST(OldAssetFiles, InvestmentsGetTheirAssetsWithTheRatesOfTheirGroups)
{
    const AssetPlan plan({PeriodKind::Year, 2});
    const EcoSet tangible{AssetFlag::Tangible, AssetFlag::Depreciable};
    openAs(13, plan, [&] {
        const auto asset = [&](ItemId id) -> TVyrItem & {
            return oldRow(plan, Family::FixedAssets, "TOldFundsItem", {.id = id, .parent = AssetRow::Other});
        };
        const auto investment = [&](const char *rowClass, ItemId id, ItemId parent, EcoSet flags) -> TVyrItem & {
            return oldRow(plan, Family::Investments, rowClass, {.id = id, .parent = parent, .flags = flags});
        };
        plan.assets().Remove(plan.row(AssetRow::Land));
        asset({Existing, 601}).SetData(1, AssetCode::SoldCost, number(5));
        asset({Existing, 602}).SetData(1, AssetCode::Rate, number(10));

        auto &unfinished = static_cast<TCustomInvestItem &>(investment("TOldInvestItem", {Unfinished, 600}, {}, {}));
        unfinished.SetData(0, InvestCode::Unfinished, number(300));
        unfinished.SetCommissionPeriod(1);
        investment("TOldInvestItem", {Unfinished, 200}, {}, {});
        investment("TSumInvestItem", {Planned, 100}, {Planned, 0}, {EcoFlag::Section});
        investment("TSumInvestItem", {Planned, 600}, {Planned, 0}, {EcoFlag::Section});
        investment("TNewInvestItem", {Planned, 101}, {Planned, 100}, {}).SetData(2, InvestCode::Acquisition, number(7));
        investment("TNewInvestItem", {Planned, 102}, {Planned, 100}, {});
        auto &bought =
            static_cast<TCustomInvestItem &>(investment("TNewInvestItem", {Planned, 603}, {Planned, 600}, tangible));
        bought.SetCommissionPeriod(1);
        bought.SetData(1, InvestCode::Acquisition, number(1000));
    });

    EXPECT_EQ(plan.row({Family::FixedAssets, Unfinished, 600}).GetName(), u"Прочее имущество, вводимое в действие");
    const auto &inOperation = dynamic_cast<TFundsItem &>(plan.row({Family::FixedAssets, Existing, 601}));
    EXPECT_EQ(inOperation.GetName(), u"Прочее имущество на балансе предприятия");
    EXPECT_TRUE(inOperation.isForSale());
    EXPECT_EQ(plan.row(AssetRow::Other).branches().size(), 3u);
    EXPECT_TRUE(holds(plan.row(AssetRow::Total), AssetCode::Depreciation, {130}));

    ASSERT_EQ(plan.row(AssetRow::Land).branches().size(), 1u); // the plot without costs has gone
    EXPECT_TRUE(plan.row(AssetRow::Land).branches().front()->HasEcoFlag(AssetFlag::Land));
    EXPECT_EQ(plan.row(InvestmentRow::Total).branches().size(), 3u);
    EXPECT_TRUE(holds(plan.row(InvestmentRow::Total), InvestCode::Costs, {1000, 7}));
}
