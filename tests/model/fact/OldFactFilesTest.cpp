#include "Enterprises.h"

#include "tests/model/OldRows.h"

// Families as older versions of the program wrote them, read into a variant of one period.

namespace {

using Wishes = ProjectCreateStruct;

// Families that are not named stay those of a new variant.
struct OldBooks : Books {
    OldBooks(int activity, int version, const OldFamilies &families) :
        Books(activity, PeriodKind::Year, QDate(2003, 1, 1), 1)
    {
        readOldFamilies(*project, version, families);
    }
};

constexpr const char *Plain = "TEcoItem", *OneCost = "TFactOneDataCostItem", *OneValue = "TOneDataEcoItem";
constexpr EcoSet total = {EcoFlag::Total}, section = {EcoFlag::Section}, group = {EcoFlag::Group};

} // namespace

TEST(OldFactFiles, OneFamilyOnceHeldRevenueCostsAndProfit)
{
    OldBooks books(Wishes::Production, 6,
        {{2, {}}, {3, {}}, {11, {}},
            {1,
                {{Plain, {128, 0}, {}, total}, {Plain, {128, 1}, {128, 0}, section}, {Plain, {1, 0}, {128, 1}, total},
                    {Plain, {1, 2}, {1, 0}, group}, {Plain, {1, 256}, {1, 2}, {}, 900},
                    {Plain, {6, 0}, {128, 1}, {EcoFlag::Total, EcoFlag::Subtracted}}, {Plain, {2, 0}, {6, 0}, section},
                    {Plain, {2, 1}, {2, 0}, group}, {Plain, {2, 256}, {2, 1}, {}, 300},
                    {Plain, {2, 7}, {2, 0}, {EcoFlag::Group, EcoFlag::Staff}},
                    {Plain, {2, 61}, {2, 7}, {EcoFlag::Staff}, 100}, {Plain, {2, 27}, {2, 0}, {}, 30},
                    {Plain, {2, 257}, {2, 0}, {}, 20}, {Plain, {4, 0}, {6, 0}, section},
                    {Plain, {4, 8}, {4, 0}, {EcoFlag::Staff}, 40}, {Plain, {4, 29}, {4, 0}, {EcoFlag::Staff}, 50},
                    {Plain, {4, 14}, {4, 0}, {}, 7}, {Plain, {4, 15}, {4, 0}}, {Plain, {4, 22}, {4, 0}, {}, 3},
                    {Plain, {64, 20}, {}}, {Plain, {64, 21}, {64, 20}, {}, 11}, {Plain, {0, 19}, {}}}}});

    EXPECT_STREQ(books.row({2, 1, 256}).className(), "TFactProductItem");
    EXPECT_EQ(Books::of(books.revenue()), Values{900});
    EXPECT_EQ(books.of(CostRow::Total), Values{550});
    EXPECT_EQ(books.of(CostRow::Materials), Values{300});
    EXPECT_EQ(books.of(CostRow::OtherVariable), Values{20});
    EXPECT_EQ(books.of(CostRow::Wages), Values{190});
    EXPECT_EQ(books.of(CostRow::Commercial), Values{7});
    EXPECT_EQ(books.row(CostRow::TransportTax).parent(), &books.row(CostRow::Taxes));
    EXPECT_TRUE(books.row(CostRow::LandTax).IsDeleted());
    EXPECT_EQ(books.of(FactProfitUseRow::OtherPurposes), Values{11});
    EXPECT_EQ(books.of(TotalRow::Profit), Values{900}) << "the report is empty";
    for (RowKey gone : {RowKey{1, 1, 0}, {1, 4, 22}, {1, 2, 61}, {1, 0, 19}, {1, 128, 0}})
        EXPECT_FALSE(books.project->findRow(gone)) << gone.group << '/' << gone.ident;
    EXPECT_TRUE(sameFigures(*books.project, *books.reopened()));
}

TEST(OldFactFiles, FarmsOnceKeptSumsAlone)
{
    OldBooks books(Wishes::Agriculture, 30,
        {{2,
             {{"TFactSimpleGainItem", {1, 0}, {}, total},
                 {"TFactSimpleGainItem", {1, 256}, {1, 0}, {EcoFlag::SumOnly}, 500}}},
            {1,
                {{OneCost, {6, 0}, {}, {EcoFlag::Total, EcoFlag::Subtracted}}, {OneCost, {2, 0}, {6, 0}, section},
                    {OneCost, {2, 91}, {2, 0}}, {OneCost, {2, 256}, {2, 91}, {}, 200},
                    {Plain, {2, 7}, {2, 0}, {EcoFlag::Staff}}, {Plain, {2, 257}, {2, 7}, {EcoFlag::Staff}, 100},
                    {OneCost, {4, 0}, {6, 0}, section}, {Plain, {4, 33}, {4, 0}, {EcoFlag::Staff}},
                    {OneCost, {4, 15}, {4, 0}, {}, 100}}}});
    books.enterReport(20, {200});

    EXPECT_EQ(books.of(CostRow::RawMaterials, Material::BoughtSum), Values{200});
    EXPECT_TRUE(books.row(CostRow::Fuel).IsDeleted());
    EXPECT_EQ(books.of(CostRow::Total), Values{400});
    EXPECT_EQ(books.of(CostRow::Overheads, EcoCode::ReportedSum), Values{50});
    EXPECT_EQ(books.of({2, 1, 256}, ProductCode::OutputCost), Values{400});
}

TEST(OldFactFiles, TheCostsOfTradingWereOnceTheTotal)
{
    OldBooks books(Wishes::Trade, 12,
        {{1,
            {{OneCost, {6, 0}, {}, total}, {Plain, {6, 2}, {6, 0}, {EcoFlag::Staff}, 30},
                {OneCost, {4, 9}, {6, 0}, {}, 9}}}});
    books.enter(*books.revenue().branches().front(), GoodsCode::PurchaseSum, {100});
    EXPECT_EQ(books.of(CostRow::TradeCosts), Values{39});
    EXPECT_EQ(books.of(CostRow::Total), Values{139});
}

TEST(OldFactFiles, RowsOfTheProfitThatWentAreDropped)
{
    const std::vector<OldRow> profit = {{OneValue, {128, 0}, {}, total}, {OneValue, {128, 1}, {128, 0}, section},
        {Plain, {2048, 11}, {128, 0}, {}, 5}, {Plain, {4096, 0}, {128, 0}}};
    const std::vector<OldRow> use = {{OneValue, {8192, 0}, {}, total}, {OneValue, {8192, 50}, {8192, 0}, {}, 5}};
    EXPECT_EQ(OldBooks(Wishes::Services, 23, {{3, profit}}).of(TotalRow::Profit), Values{0});
    EXPECT_EQ(OldBooks(Wishes::Services, 24, {{3, profit}}).of(TotalRow::Profit), Values{5});
    EXPECT_EQ(OldBooks(Wishes::Services, 23, {{3, profit}}).row(FactProfitRow::OtherActivity).GetName(),
        u"Прочая деятельность");
    EXPECT_EQ(OldBooks(Wishes::Services, 10, {{11, use}}).of(FactProfitUseRow::Total), Values{0});
    EXPECT_EQ(OldBooks(Wishes::Services, 11, {{11, use}}).of(FactProfitUseRow::Total), Values{5});
}

TEST(OldFactFiles, CodesCameWithVersion8)
{
    const std::vector<OldRow> profit = {
        {OneValue, {128, 0}, {}, total}, {OneValue, {128, 1}, {128, 0}, section}, {Plain, {4096, 0}, {128, 0}}};
    for (int version : {7, 8, 10, 11}) {
        const OldBooks books(Wishes::Services, version, {{3, profit}});
        EXPECT_EQ(books.row(FactProfitRow::OtherActivity).GetCode(), version < 8 ? u"" : u"Код") << version;
    }
}

TEST(OldFactFiles, TaxesThatCameLaterAreThoseOfNewFacts)
{
    for (int activity : {Wishes::Production, Wishes::Services, Wishes::Agriculture, Wishes::OtherActivity}) {
        SCOPED_TRACE(activity);
        const Books books(activity, PeriodKind::Year, QDate(2003, 1, 1), 1);
        const std::string className = books.row(CostRow::LandTax).className();
        const QString name = books.row(CostRow::LandTax).GetName();
        books.project->bulk([&] {
            books.project->family(Family::FactCosts)->Remove(books.row(CostRow::LandTax));
            books.project->ParseFamilies();
        });
        const TVyrItem &made = books.row(CostRow::LandTax);
        EXPECT_EQ(made.className(), className);
        EXPECT_EQ(made.GetName(), name);
        EXPECT_EQ(made.parent(), &books.row(CostRow::Taxes));
        EXPECT_TRUE(made.IsDeleted()) << "until the option shows it";
    }
}

TEST(OldFactFiles, MaterialsOnceHadNeitherPurchasesNorStocks)
{
    for (const auto &[version, columns] : {std::pair(4, 3), {5, 11}}) {
        const auto noNorms = [hasOptions = version >= 5](TagWriter &out) {
            out.WriteInteger(0), out.WriteBoolean(false), out.WriteBoolean(false), out.WriteBoolean(false);
            out.WriteInteger(0);
            if (hasOptions)
                out.WriteString(u"");
        };
        const OldBooks books(Wishes::Production, version,
            {{1,
                {{Plain, {6, 0}, {}, total}, {Plain, {2, 0}, {6, 0}, section}, {Plain, {2, 1}, {2, 0}, group},
                    {"TFactMaterialExpensesItem", {2, 256}, {2, 1}, {}, 300, columns, noNorms},
                    {Plain, {2, 7}, {2, 0}, {EcoFlag::Group, EcoFlag::Staff}}, {Plain, {4, 0}, {6, 0}, section},
                    {Plain, {4, 15}, {4, 0}}}}});
        EXPECT_EQ(books.of(CostRow::Materials), Values{300}) << version;
    }
}
