#include "AssetPlan.h"
#include "tests/model/OldPlainRows.h"

#include "base/text/ItemFlags.h"

// Assets and investments from the bytes of older files, in a plan of two years.

namespace {

constexpr auto Existing = AssetOrigin::Existing, Planned = AssetOrigin::Planned, Unfinished = AssetOrigin::Unfinished;
constexpr EcoSet Root{EcoFlag::Total}, Group{EcoFlag::Section}, Depreciable{AssetFlag::Depreciable},
    Tangible{AssetFlag::Tangible, AssetFlag::Depreciable};

enum AssetColumn { Cost, Depreciation, Wear, Rate, Fifth, Sixth };
enum InvestmentColumn { Price = 2, OtherCosts, Duty = 5, Fees };

using Rows = std::vector<OldPlainRow>;
using Columns = std::map<int, std::vector<int>>;

// Writes the rows of one version of the format.
class OldFile {
public:
    explicit OldFile(int version) : m_version(version)
    {
        investments.push_back(total({Planned, 0}, Root));
        add("TSubTotalFundsItem", {Existing, 0}, {}, Root, groupColumns());
        addGroup({Existing, 600}, version < 14 ? Depreciable : Tangible.with(Group), u"Прочее имущество");
        addGroup({Existing, 900}, Depreciable, u"Нематериальные активы");
        if (version >= 14)
            addGroup({version < 25 ? Planned : Existing, 100}, Group, u"Земля");
        else
            investments.push_back(total({Planned, 100}, Group));
    }

    void addExisting(int ident, const Columns &values)
    {
        add("TOldFundsItem", ItemId::of(Existing, ident), {Existing, 600}, m_version < 14 ? Depreciable : Tangible,
            m_version < 25 ? 7 : 9, values);
    }
    void addNew(int ident, ItemId group, EcoSet flags, const Columns &values = {})
    {
        add("TNewFundsItem", ItemId::of(Planned, ident), group, flags, m_version < 25 ? 4 : 6, values);
    }

    // Versions 4 to 8 go on with the only supplier: it imports, and counts in thousands.
    void addObject(int ident, EcoSet flags, int commissioned, const Columns &values)
    {
        const ItemId parent = ItemId::of(Planned, m_version < 14 ? ident / 100 * 100 : 0);
        investments.push_back({"TNewInvestItem", ItemId::of(Planned, ident), parent, flags, investmentColumns(), values,
            u"Пресс", [=, version = m_version](TagWriter &out) {
                out.WriteInteger(commissioned);
                if (version >= 4 && version <= 8)
                    out.WriteString(u"C"), out.WriteInteger(0), out.WriteInteger(0), out.WriteFloat(1000);
            }});
    }
    void addUnfinished(int ident, int firstPart, int secondPart, int commissioned)
    {
        investments.push_back(
            {"TOldInvestItem", ItemId::of(Unfinished, ident), {Planned, 0}, {}, 0, {}, u"Стройка", [=](TagWriter &out) {
                 out.writeRaw(Fixed::whole(firstPart)), out.writeRaw(Fixed::whole(secondPart));
                 out.WriteInteger(commissioned);
             }});
    }
    OldPlainRow total(ItemId id, EcoSet flags) const
    {
        return {"TSumInvestItem", id, id.ident == 0 ? ItemId{} : ItemId{Planned, 0}, flags, investmentColumns()};
    }

    // As it is after it has been saved again.
    AssetPlan opened(bool farmTax = false) const
    {
        const PlanShape shape{PeriodKind::Year, 2};
        const AssetPlan plan(farmTax ? shape.underFarmTax() : shape);
        readOldPlainFamilies(*plan, m_version, {{Family::Investments, investments}, {Family::FixedAssets, assets}});
        return AssetPlan(plan.reopened());
    }

    Rows assets, investments;

private:
    int groupColumns() const { return m_version < 25 ? 8 : 9; }
    int investmentColumns() const { return m_version < 4 ? 5 : 8; }

    void addGroup(ItemId id, EcoSet flags, const char16_t *name)
    {
        const bool standsApart = m_version < 14 && id == AssetRow::Intangible.id();
        add("TSubTotalFundsItem", id, standsApart ? ItemId{} : AssetRow::Total.id(), flags, groupColumns());
        assets.back().name = name;
    }
    void add(const char *rowClass, ItemId id, ItemId parent, EcoSet flags, int columns, const Columns &values = {})
    {
        assets.push_back(
            {rowClass, id, parent, flags, columns, values, u"Объект", [version = m_version](TagWriter &out) {
                 if (version >= 14)
                     out.WriteString(ItemFlagsToLetters(AssetUse::OtherActivity));
             }});
    }

    const int m_version;
};

TFundsItem &assetOf(const AssetPlan &plan, int origin, int ident)
{
    return dynamic_cast<TFundsItem &>(plan.row({Family::FixedAssets, origin, ident}));
}

} // namespace

TEST(OldAssetFiles, AnObjectBringsItsOnlySupplierInItsOwnRow)
{
    for (const auto &[version, cost, importVat, scale] : {std::tuple(3, 1000.0, 0.0, 1), {8, 1110, 198, 1000}}) {
        SCOPED_TRACE(version);
        OldFile file(version);
        file.addExisting(602, {});
        file.addObject(603, Tangible, 1, {{Price, {0, 1000}}, {Duty, {0, 100}}, {Fees, {0, 10}}});
        const AssetPlan plan = file.opened();
        const auto &asset = dynamic_cast<TNewFundsItem &>(assetOf(plan, Planned, 603));
        EXPECT_TRUE(holds(asset, AssetCode::Cost, {cost, cost}));
        EXPECT_TRUE(holds(*asset.investment(), InvestCode::ImportVat, {importVat}));
        EXPECT_EQ(plan.suppliersOf(asset).only()->moneyUnit().scale, scale);
    }
}

TEST(OldAssetFiles, InvestmentsGetTheirAssetsWithTheRatesOfTheirGroups)
{
    OldFile file(13);
    file.addExisting(601, {{Cost, {50}}, {Sixth, {0, 5}}});
    file.addExisting(602, {{Rate, {0, 10}}});
    file.addUnfinished(600, 200, 100, 1);
    file.addUnfinished(200, 0, 0, 0);
    file.investments.push_back(file.total({Planned, 600}, Group));
    file.addObject(101, {}, 2, {{Price, {0, 0, 7}}});
    file.addObject(102, {}, 0, {});
    file.addObject(603, Tangible, 1, {{Price, {0, 1000}}});
    const AssetPlan plan = file.opened();

    EXPECT_EQ(plan.row(AssetRow::Total).GetName(), u"Основные средства, всего");
    EXPECT_EQ(plan.row(AssetRow::Intangible).parent(), &plan.row(AssetRow::Total));
    EXPECT_EQ(assetOf(plan, Unfinished, 600).GetName(), u"Прочее имущество, вводимое в действие");
    const TFundsItem &inOperation = assetOf(plan, Existing, 601);
    EXPECT_EQ(inOperation.GetName(), u"Прочее имущество на балансе предприятия");
    EXPECT_TRUE(inOperation.isForSale());
    EXPECT_TRUE(holds(inOperation, AssetCode::Cost, {45, 45}));
    EXPECT_EQ(plan.row(AssetRow::Other).branches().size(), 3u);
    EXPECT_TRUE(holds(plan.row(AssetRow::Total), AssetCode::Depreciation, {130}));

    ASSERT_EQ(plan.row(AssetRow::Land).branches().size(), 1u) << "the plot without costs has gone";
    EXPECT_EQ(assetOf(plan, Planned, 101).landPeriod(), 2);
    EXPECT_EQ(plan.row(InvestmentRow::Total).branches().size(), 3u);
    EXPECT_TRUE(holds(plan.row(InvestmentRow::Total), InvestCode::Costs, {1000, 7}));
}

TEST(OldAssetFiles, LandMovesToTheGroupsAndGetsItsTax)
{
    OldFile file(24);
    file.addExisting(601, {{Cost, {100}}, {Wear, {40}}, {Rate, {0, 10, 20}}});
    for (const auto &[ident, column, cost] : {std::tuple(101, Price, 500), {102, Price, 0}, {103, OtherCosts, 30}}) {
        file.addNew(ident, {Planned, 100}, {});
        file.addObject(ident, {}, 1, {{column, {0, cost}}});
    }
    const AssetPlan plan = file.opened();
    EXPECT_TRUE(holds(assetOf(plan, Existing, 601), AssetCode::Residual, {50, 30}));
    EXPECT_EQ(assetOf(plan, Existing, 601).UsageFlags(), AssetUse::OtherActivity);
    EXPECT_TRUE(holds(plan.row(AssetRow::Land), InvestCode::Acquisition, {500}));
    EXPECT_TRUE(holds(plan.row(AssetRow::Land), InvestCode::OtherCosts, {30}));
    EXPECT_TRUE(holds(plan.row(InvestmentRow::Total), InvestCode::CommissionedVat, {})) << "land bears none";
    EXPECT_NE(plan.twin(assetOf(plan, Planned, 101), Family::Taxes), nullptr);
    for (int family : {Family::FixedAssets, Family::Investments, Family::Taxes})
        EXPECT_EQ(plan->findRow({family, Planned, 102}), nullptr) << family;
}

TEST(OldAssetFiles, PlotsOfEveryVersionCostWhatWasPaidAndCountFromTheirPeriod)
{
    for (int version : {1, 3, 4, 8, 9, 13, 14, 24}) {
        SCOPED_TRACE(version);
        OldFile file(version);
        file.addExisting(601, {});
        file.addExisting(602, {});
        for (const auto &[ident, owned, first, second] : {std::tuple(101, 1, 500, 0), {102, 2, 100, 40}}) {
            if (version >= 14)
                file.addNew(ident, {Planned, 100}, {});
            file.addObject(ident, {}, owned, {{Price, {0, first, second}}});
        }
        const AssetPlan plan = file.opened();
        EXPECT_TRUE(holds(plan.row(AssetRow::Land), InvestCode::Acquisition, {600, 40}));
        EXPECT_TRUE(holds(plan.row(InvestmentRow::Total), InvestCode::CommissionedVat, {}));
        EXPECT_EQ(assetOf(plan, Planned, 101).landPeriod(), 1);
        EXPECT_EQ(assetOf(plan, Planned, 102).landPeriod(), 2);
        EXPECT_EQ(plan.problems(), AssetPlan::Problems());
    }
}

TEST(OldAssetFiles, TheWriteOffOfANewAssetLeavesTheColumnsOfItsSale)
{
    OldFile file(26);
    file.addNew(601, AssetRow::Other, Tangible, {{Rate, {0, 10, 10}}, {Fifth, {0, 600, 400}}, {Sixth, {0, 60, 40}}});
    file.addObject(601, Tangible, 1, {{Price, {0, 1000}}});
    const AssetPlan plan = file.opened(true);
    const TFundsItem &asset = assetOf(plan, Planned, 601);
    EXPECT_TRUE(holds(asset, AssetCode::WriteOff, {600, 400}));
    EXPECT_TRUE(holds(asset, AssetCode::SaleProceeds, {}));
    EXPECT_TRUE(holds(asset, AssetCode::Cost, {1180, 1180}));
}
