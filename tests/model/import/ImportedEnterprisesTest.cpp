#include "Importing.h"

#include "model/import/FedFile.h"

namespace {

struct Enterprise : Importing {
    void importSound(const std::string &name)
    {
        imported(sample(name));
        EXPECT_EQ(protocol, Texts());
        EXPECT_EQ(problems(), Texts());
        const Values zeros(std::size_t(variant->periods().lastIndex()));
        EXPECT_EQ(money(FactRevenueRow::Difference.in(variant->GainTotalItem()->GetFamily()->GetFamilyNo())), zeros);
        if (!variant->makesProducts()) {
            EXPECT_EQ(money(CostRow::Difference), zeros);
        }
    }
    Values coefficient() const { return Books::of(row(CostRow::Coefficient)); }
};

struct EveryFile : Importing, testing::WithParamInterface<std::string> { };

} // namespace

TEST_F(Enterprise, ThatMakesProducts)
{
    importSound("bakery");
    EXPECT_EQ(balance(1600), (Values{4572, 5563}));
    EXPECT_EQ(balance(12101), (Values{475 - 160, 420 - 260}));
    EXPECT_EQ(money(TotalRow::Revenue), (Values{3000, 4000}));
    EXPECT_EQ(money(u"Хлеб"), (Values{3000, 3900}));
    EXPECT_EQ(money(u"Хлеб", EcoCode::Price), (Values{5, 5.2}));
    EXPECT_EQ(count(u"Батон", ProductCode::Stock), (Values{100, 60}));
    EXPECT_EQ(count(u"Сухари", ProductCode::Stock), (Values{0, 50}));
    EXPECT_TRUE(row(u"Мука").goesByNorms());
    EXPECT_EQ(count(u"Мука"), (Values{180 + 120, 200 + 150 + 50}));
    EXPECT_EQ(money(u"Мука"), (Values{750, 1000}));
    EXPECT_EQ(count(u"Мука", Material::StockQuantity), (Values{120, 60}));
    EXPECT_EQ(money(u"Мука", Material::StockSum), (Values{300, 150}));
    EXPECT_EQ(count(u"Пакеты", Material::StockQuantity), (Values{750, 500}));
    EXPECT_EQ(money(u"Пекари"), (Values{270 + 180, 300 + 225 + 35}));
    EXPECT_EQ(money(u"Пекари", EcoCode::Price), (Values{50, 70}));
    EXPECT_EQ(money(CostRow::AuxiliaryWages), (Values{80, 80}));
    EXPECT_EQ(money(CostRow::ManagementWages), (Values{250, 290}));
    EXPECT_EQ(money(CostRow::OverheadWages), (Values{450, 500}));
    EXPECT_EQ(Books::of(row(CostRow::OverheadWages), EcoCode::Quantity), (Values{9, 10}));
    EXPECT_EQ(money(CostRow::Total), (Values{2240, 2700}));
    EXPECT_EQ(money(CostRow::Direct), (Values{1440, 1860}));
    EXPECT_EQ(money(CostRow::Overheads), (Values{800, 840}));
    EXPECT_EQ(money(CostRow::ByReport), (Values{2180, 2600}));
    EXPECT_EQ(money(FactProfitUseRow::Total), (Values{355, 240}));
    // Without what goes by norms: (2180 - 1135.2) / (2240 - 1290) and (2600 - 1538.62) / (2700 - 1672).
    EXPECT_EQ(coefficient(), (Values{1.0998, 1.0325}));
    // By norms 1.548 and 1.69133; the rest is shared by revenue, 1.39307 and 1.19405.
    EXPECT_EQ(money(u"Батон", ProductCode::UnitCostOfSales), (Values{2.9411, 2.8854}));

    const std::tuple<QStringView, ItemId, ItemId> places[] = {{u"Батон", {1, 257}, {1, 256}},
        {u"Сухари", {1, 259}, {1, 0}}, {u"Пекари", {2, 256}, {2, 7}}, {u"Экспедиторы", {4, 257}, {4, 33}},
        {u"Мука", {2, 257}, {2, 1}}, {u"Пакеты", {2, 259}, {2, 3}}, {u"Просеивание", {2, 260}, {2, 51}},
        {u"Охрана", {4, 258}, {4, 0}}, {u"Водный сбор", {4, 259}, {4, 35}}};
    for (const auto &[name, id, parent] : places)
        EXPECT_EQ(std::pair(row(name).id(), row(name).parent()->id()), std::pair(id, parent)) << id.ident;
    EXPECT_TRUE(rowsNamed(u"Продукция 1").empty() && rowsNamed(u"Работники 1").empty());
}

TEST_F(Enterprise, ThatFarms)
{
    importSound("poultry-farm");
    EXPECT_EQ(balance(1600), Values{12760});
    EXPECT_EQ(money(TotalRow::Revenue), Values{13500});
    EXPECT_EQ(count(u"Мясо птицы", ProductCode::Stock), Values{40 + 360 - 300});
    EXPECT_EQ(money(FactProfitUseRow::Total), Values{2250});
    EXPECT_EQ(money(u"Зерно"), Values{4200});
    EXPECT_EQ(std::pair(count(u"Ячмень"), money(u"Ячмень")), std::pair(Values{600}, Values{2400}));
    EXPECT_EQ(money(CostRow::Materials, Material::StockSum), Values{600 + 200 + 150});
    EXPECT_EQ(money(CostRow::DirectWages), Values{1600 + 900});
    EXPECT_TRUE(row(CostRow::AuxiliaryWages).IsDeleted());
    EXPECT_EQ(money(CostRow::Total), Values{10300});
    EXPECT_EQ(money(CostRow::Direct), Values{8000});
    EXPECT_EQ(money(CostRow::Overheads), Values{2300});
    EXPECT_EQ(money(CostRow::LandTax), Values{120});
    EXPECT_EQ(money(CostRow::ByReport), Values{9270});
    EXPECT_EQ(coefficient(), Values{0.9}); // (9270 - 6480) / (10300 - 7200)
}

TEST_F(Enterprise, ThatTrades)
{
    importSound("stationer");
    EXPECT_EQ(balance(1600), (Values{76363.08, 93721.12}));
    EXPECT_EQ(count(u"Писчая", GoodsCode::Stock), (Values{80, 50}));
    EXPECT_EQ(count(u"Бумага", GoodsCode::Stock), (Values{100, 50}));
    EXPECT_EQ(count(u"Тетради", GoodsCode::Stock), (Values{400, 300}));
    EXPECT_EQ(money(GoodsRow::Total), (Values{115000, 144650.5}));
    EXPECT_EQ(money(GoodsRow::Total, GoodsCode::PurchaseSum), (Values{73285.4, 93759.2}));
    EXPECT_EQ(money(u"Бумага", GoodsCode::PurchasePrice), (Values{170.0347, 183.773}));
    EXPECT_EQ(money(CostRow::Total), (Values{108156.15, 129179.95}));
    EXPECT_EQ(money(CostRow::Wages), (Values{25500, 26500}));
    for (QStringView name : {u"Витрина", u"Объявления"})
        EXPECT_EQ(row(name).parent(), row(CostRow::Wages).parent());
    EXPECT_EQ(money(FactProfitUseRow::Total), (Values{0, 1750}));
}

TEST_F(Enterprise, ThatServes)
{
    importSound("laundry");
    EXPECT_EQ(balance(300, 1), (Values{1455, 1455}));
    EXPECT_EQ(balance(300), (Values{1821, 2474}));
    EXPECT_EQ(money(TotalRow::Revenue), (Values{2100, 2660}));
    EXPECT_EQ(money(u"Стирка", EcoCode::Price), (Values{0.3, 0.32}));
    EXPECT_EQ(money(u"Химчистка", EcoCode::Price), (Values{2, 2.2}));
    EXPECT_TRUE(row(u"Прачки").goesByNorms());
    EXPECT_EQ(money(u"Прачки"), (Values{240 + 300, 280 + 350}));
    EXPECT_EQ(money(u"Приемщицы"), (Values{150, 160}));
    EXPECT_EQ(money(CostRow::Total), (Values{1420, 1612}));
    EXPECT_EQ(money(CostRow::Direct), (Values{1000, 1180}));
    EXPECT_EQ(money(CostRow::Materials), (Values{310, 370}));
    EXPECT_EQ(money(CostRow::Overheads), (Values{420, 432}));
    EXPECT_EQ(money(CostRow::PropertyTax), (Values{15, 14}));
    EXPECT_EQ(money(FactProfitUseRow::Total), (Values{0, 75}));
}

TEST_F(Enterprise, OfAnotherActivity)
{
    importSound("wharf");
    EXPECT_EQ((Values{balance(1600)[1], balance(1600, 1)[1], balance(1600, 2)[1]}), (Values{316, 324.5, 334.8}));
    EXPECT_EQ(money(TotalRow::Revenue), (Values{89.7, 101.3}));
    EXPECT_EQ(money(CostRow::Wages), (Values{15.7, 17}));
    EXPECT_EQ(Books::of(row(CostRow::Wages), EcoCode::Quantity), (Values{35, 38}));
    EXPECT_EQ(money(CostRow::Total), (Values{52.3, 56.7}));
    EXPECT_EQ(money(u"Лицензии"), (Values{0.6, 0.9}));
    EXPECT_EQ(row(u"Лицензии").parent(), &row(CostRow::OtherCosts));
    EXPECT_EQ(money(FactProfitUseRow::Total), (Values{1.1, 7.2}));
}

TEST_F(Enterprise, ThatReportedOnTheFormsOf2000)
{
    importSound("tannery");
    EXPECT_EQ(std::pair(balance(300, 1), balance(300)), std::pair(Values{2750}, Values{4110}));
    EXPECT_EQ(std::pair(balance(240), balance(241)), std::pair(Values{520}, Values{520}));
    EXPECT_EQ(std::pair(balance(262), balance(611)), std::pair(Values{865}, Values{750}));
    EXPECT_EQ(report(190), Values{950});
    EXPECT_EQ(std::pair(count(u"Шкуры"), money(u"Шкуры")), std::pair(Values{1100}, Values{1650}));
    EXPECT_EQ(count(u"Шкуры", Material::StockQuantity), Values{140 + 1170 - 1100});
    EXPECT_EQ(money(u"Шкуры", Material::StockSum), Values{210 + 1755 - 1650});
    EXPECT_EQ(std::pair(money(CostRow::Total), money(CostRow::ByReport)), std::pair(Values{3235}, Values{3125}));
}

TEST_F(Enterprise, WithoutAStructureKeepsTheSampleRows)
{
    imported(sample("railway"));
    EXPECT_EQ(money(u"Услуга 1"), (Values{0, 0}));
    EXPECT_EQ(money(FactRevenueRow::Difference), (Values{-64905318, -71842760}));
}

TEST_F(Enterprise, CanBeEditedAfterwards)
{
    imported(sample("bakery"));
    variant->command([&] { row(u"Батон").SetData(1, ProductCode::Produced, Fixed::whole(500)); });
    EXPECT_EQ(money(u"Пекари"), (Values{480, 560}));
    EXPECT_EQ(count(u"Мука"), (Values{320, 400}));
    variant->command([&] { row(CostRow::DirectWages).SetInTotal(Entry::Volume); });
    EXPECT_EQ(money(u"Пекари"), (Values{480, 560}));
    variant->command([&] { deleteRow(row(u"Каравай")); });
    EXPECT_EQ(money(u"Пекари"), (Values{300, 335}));
}

// Totals among them, which the variant works out for itself.
TEST_P(EveryFile, ShowsEachLineOfItsStatements)
{
    imported(sample(GetParam()));
    EXPECT_EQ(protocol, Texts());
    if (GetParam() != "holding") { // its cash flows are incomplete
        EXPECT_EQ(problems(), Texts());
    }
    TFEDFile file(sample(GetParam()));
    int period = 0;
    for (const FedBlock &block : file.blocks) {
        ++period;
        for (const int group : {StatementGroup::Balance, StatementGroup::Report}) {
            const bool startsWithOpening = group == StatementGroup::Balance && variant->toTime.year() < 2011;
            file.forLines(block, group == StatementGroup::Balance ? u"Баланс" : u"Отчет", [&](const FedLine &given) {
                const TVyrItem &shown = line(*variant, group, given.integer(0).value(), period);
                for (int field = 1; field < given.FieldCount(); ++field)
                    EXPECT_EQ(shown.GetData(period, startsWithOpening ? 2 - field : field - 1),
                        given.amount(field, variant->scaleValue))
                        << "line " << given.text(0).toStdString() << ", period " << period;
            });
        }
    }
}

TEST_P(EveryFile, GivesTheSameInBothCodePagesAndAfterSaving)
{
    TProject &first = imported(sample(GetParam()));
    const Texts found = problems();
    EXPECT_TRUE(first.GetDataChanged());
    EXPECT_TRUE(sameFigures(first, imported(sampleIn866(GetParam()))));
    EXPECT_EQ(variant->entName, first.entName);

    ASSERT_TRUE(manager->SaveProject(*variant));
    const int number = variant->varNum.value();
    ASSERT_TRUE(manager->CloseProject(*variant));
    variant = manager->OpenVariant(number);
    ASSERT_TRUE(variant);
    EXPECT_TRUE(sameFigures(first, *variant));
    EXPECT_EQ(problems(), found);
}

INSTANTIATE_TEST_SUITE_P(Import, EveryFile,
    testing::Values("bakery", "poultry-farm", "stationer", "laundry", "wharf", "tannery", "railway", "holding"));
