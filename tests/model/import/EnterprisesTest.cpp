#include "Importing.h"

#include "base/text/Cp866.h"
#include "model/import/FedFile.h"

// The files of made-up enterprises are kept by double entry; "real-N" hold published statements.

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

QByteArray inOtherCodePage(const QByteArray &bytes)
{
    if (const QString text = Cp866::decode(bytes); text.contains(u"Версия"))
        return Cp1251::encode(text).value();
    QByteArray all(256, 0), recoded;
    std::iota(all.begin(), all.end(), char(0));
    const QString dos = Cp866::decode(all);
    for (QChar character : Cp1251::decode(bytes))
        recoded += char(dos.indexOf(character));
    return recoded;
}

} // namespace

TEST_F(Enterprise, ThatMakesProducts)
{
    importSound("production");
    EXPECT_EQ(balance(1600), (Values{1704, 2070}));
    EXPECT_EQ(balance(12101), (Values{110, 110}));
    EXPECT_EQ(money(TotalRow::Revenue), (Values{1300, 1420}));
    EXPECT_EQ(money(u"Столярные изделия"), (Values{1300, 1380}));
    EXPECT_EQ(money(u"Столярные изделия", EcoCode::Price), (Values{8.6667, 8.625}));
    EXPECT_EQ(count(u"Двери", ProductCode::Stock), (Values{30, 20}));
    EXPECT_EQ(count(u"Ставни", ProductCode::Stock), (Values{0, 10}));
    EXPECT_TRUE(row(u"Доска").goesByNorms());
    EXPECT_EQ(count(u"Доска"), (Values{100, 100}));
    EXPECT_EQ(money(u"Доска"), (Values{200, 200}));
    EXPECT_EQ(count(u"Доска", Material::StockQuantity), (Values{50, 50}));
    EXPECT_EQ(money(u"Доска", Material::StockSum), (Values{100, 100}));
    EXPECT_EQ(count(u"Петли", Material::StockQuantity), (Values{100, 100}));
    EXPECT_EQ(money(u"Сборщики"), (Values{180, 180}));
    EXPECT_EQ(money(u"Сборщики", EcoCode::Price), (Values{36, 36}));
    EXPECT_EQ(money(CostRow::AuxiliaryWages), (Values{40, 40}));
    EXPECT_EQ(money(CostRow::ManagementWages), (Values{100, 100}));
    EXPECT_EQ(money(CostRow::OverheadWages), (Values{200, 200}));
    EXPECT_EQ(Books::of(row(CostRow::OverheadWages), EcoCode::Quantity), (Values{5, 5}));
    EXPECT_EQ(money(CostRow::Total), (Values{950, 964}));
    EXPECT_EQ(money(CostRow::Direct), (Values{514, 524}));
    EXPECT_EQ(money(CostRow::Overheads), (Values{436, 440}));
    EXPECT_EQ(money(CostRow::ByReport), (Values{890, 974}));
    EXPECT_EQ(money(FactProfitUseRow::Total), (Values{120, 60}));
    EXPECT_EQ(coefficient(), (Values{1.0072, 1.0273}));
    EXPECT_EQ(money(u"Двери", ProductCode::UnitCostOfSales), (Values{5.3212, 5.3267}));

    const std::tuple<QStringView, ItemId, ItemId> places[] = {{u"Двери", {1, 257}, {1, 256}},
        {u"Ставни", {1, 259}, {1, 0}}, {u"Сборщики", {2, 256}, {2, 7}}, {u"Водители", {4, 257}, {4, 33}},
        {u"Доска", {2, 257}, {2, 1}}, {u"Петли", {2, 259}, {2, 3}}, {u"Доставка сырья", {2, 260}, {2, 51}},
        {u"Аренда", {4, 258}, {4, 0}}, {u"Госпошлина", {4, 259}, {4, 35}}};
    for (const auto &[name, id, parent] : places)
        EXPECT_EQ(std::pair(row(name).id(), row(name).parent()->id()), std::pair(id, parent)) << id.ident;
    EXPECT_TRUE(rowsNamed(u"Продукция 1").empty() && rowsNamed(u"Работники 1").empty());
}

TEST_F(Enterprise, ThatFarms)
{
    importSound("agriculture");
    EXPECT_EQ(balance(1600), Values{14620});
    EXPECT_EQ(money(TotalRow::Revenue), Values{11600});
    EXPECT_EQ(count(u"Пшеница", ProductCode::Stock), Values{200});
    EXPECT_EQ(money(FactProfitUseRow::Total), Values{1200});
    EXPECT_EQ(money(u"Корма"), Values{2200});
    EXPECT_EQ(std::pair(count(u"Сено"), money(u"Сено")), std::pair(Values{400}, Values{1200}));
    EXPECT_EQ(money(CostRow::Materials, Material::StockSum), Values{1100});
    EXPECT_EQ(money(CostRow::DirectWages), Values{2100});
    EXPECT_TRUE(row(CostRow::AuxiliaryWages).IsDeleted());
    EXPECT_EQ(money(CostRow::Total), Values{8150});
    EXPECT_EQ(money(CostRow::Direct), Values{6280});
    EXPECT_EQ(money(CostRow::Overheads), Values{1870});
    EXPECT_EQ(money(CostRow::LandTax), Values{60});
    EXPECT_EQ(money(CostRow::ByReport), Values{7750});
    EXPECT_EQ(coefficient(), Values{0.9484});
}

TEST_F(Enterprise, ThatTrades)
{
    importSound("trade");
    EXPECT_EQ(balance(1600), (Values{151389.6, 162465.2}));
    EXPECT_EQ(count(u"Черный", GoodsCode::Stock), (Values{150, 50}));
    EXPECT_EQ(count(u"Чай", GoodsCode::Stock), (Values{200, 80}));
    EXPECT_EQ(count(u"Кофе", GoodsCode::Stock), (Values{20, 10}));
    EXPECT_EQ(money(GoodsRow::Total), (Values{237725, 271250}));
    EXPECT_EQ(money(GoodsRow::Total, GoodsCode::PurchaseSum), (Values{144537.5, 164655}));
    EXPECT_EQ(money(u"Чай", GoodsCode::PurchasePrice), (Values{157.5625, 159.2431}));
    EXPECT_EQ(money(CostRow::Total), (Values{229738, 248655.5}));
    EXPECT_EQ(money(CostRow::Wages), (Values{60000, 60000}));
    for (QStringView name : {u"Аренда", u"Листовки"})
        EXPECT_EQ(row(name).parent(), row(CostRow::Wages).parent());
    EXPECT_EQ(money(FactProfitUseRow::Total), (Values{0, 2000}));
}

TEST_F(Enterprise, ThatServes)
{
    importSound("services");
    EXPECT_EQ(balance(300, 1), (Values{900, 900}));
    EXPECT_EQ(balance(300), (Values{1056, 1378}));
    EXPECT_EQ(money(TotalRow::Revenue), (Values{1400, 1800}));
    EXPECT_EQ(money(u"Ремонт", EcoCode::Price), (Values{5, 5}));
    EXPECT_EQ(money(u"Мойка", EcoCode::Price), (Values{0.4, 0.4}));
    EXPECT_TRUE(row(u"Слесари и мойщики").goesByNorms());
    EXPECT_EQ(money(u"Слесари и мойщики"), (Values{400, 510}));
    EXPECT_EQ(money(u"Контора"), (Values{120, 120}));
    EXPECT_EQ(money(CostRow::Total), (Values{1120, 1313}));
    EXPECT_EQ(money(CostRow::Direct), (Values{780, 973}));
    EXPECT_EQ(money(CostRow::Materials), (Values{250, 300}));
    EXPECT_EQ(money(CostRow::Overheads), (Values{340, 340}));
    EXPECT_EQ(money(CostRow::PropertyTax), (Values{4, 4}));
    EXPECT_EQ(money(FactProfitUseRow::Total), (Values{0, 40}));
}

TEST_F(Enterprise, ThatLetsOffices)
{
    importSound("other");
    EXPECT_EQ((Values{balance(1600)[1], balance(1600, 1)[1], balance(1600, 2)[1]}), (Values{196.2, 202.3, 210}));
    EXPECT_EQ(money(TotalRow::Revenue), (Values{54, 59.5}));
    EXPECT_EQ(money(CostRow::Wages), (Values{9, 10}));
    EXPECT_EQ(Books::of(row(CostRow::Wages), EcoCode::Quantity), (Values{14, 16}));
    EXPECT_EQ(money(CostRow::Total), (Values{33.5, 35.3}));
    EXPECT_EQ(money(u"Страхование"), (Values{0.8, 0.8}));
    EXPECT_EQ(row(u"Страхование").parent(), &row(CostRow::OtherCosts));
    EXPECT_EQ(money(FactProfitUseRow::Total), (Values{0.5, 3}));
}

TEST_F(Enterprise, ThatReportedOnTheFormsOf2000)
{
    importSound("forms-2000");
    EXPECT_EQ(std::pair(balance(300, 1), balance(300)), std::pair(Values{2600}, Values{3220}));
    EXPECT_EQ(std::pair(balance(240), balance(241)), std::pair(Values{350}, Values{350}));
    EXPECT_EQ(std::pair(balance(262), balance(611)), std::pair(Values{130}, Values{300}));
    EXPECT_EQ(report(190), Values{760});
    EXPECT_EQ(std::pair(count(u"Глина"), money(u"Глина")), std::pair(Values{3000}, Values{600}));
    EXPECT_EQ(count(u"Глина", Material::StockQuantity), Values{700});
    EXPECT_EQ(money(u"Глина", Material::StockSum), Values{140});
    EXPECT_EQ(std::pair(money(CostRow::Total), money(CostRow::ByReport)), std::pair(Values{1880}, Values{1680}));
}

TEST_F(Enterprise, WithoutAStructureKeepsTheSampleRows)
{
    imported(sample("real-2"));
    EXPECT_EQ(money(u"Услуга 1"), (Values{0, 0}));
    EXPECT_EQ(money(FactRevenueRow::Difference), (Values{-56480251, -27742628}));
}

TEST_F(Enterprise, CanBeEditedAfterwards)
{
    imported(sample("production"));
    variant->command([&] { row(u"Двери").SetData(1, ProductCode::Produced, Fixed::whole(140)); });
    EXPECT_EQ(money(u"Сборщики"), (Values{200, 180}));
    EXPECT_EQ(count(u"Доска"), (Values{110, 100}));
    variant->command([&] { row(CostRow::DirectWages).SetInTotal(Entry::Volume); });
    EXPECT_EQ(money(u"Сборщики"), (Values{200, 180}));
    variant->command([&] { deleteRow(row(u"Окна")); });
    EXPECT_EQ(money(u"Сборщики"), (Values{140, 120}));
}

// Totals among them, which the variant works out for itself.
TEST_P(EveryFile, ShowsEachLineOfItsStatements)
{
    imported(sample(GetParam()));
    EXPECT_EQ(protocol, Texts());
    if (GetParam() != "real-7") { // its cash flows are incomplete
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
    EXPECT_TRUE(sameFigures(first, imported(inOtherCodePage(sample(GetParam())))));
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
    testing::Values("production", "agriculture", "trade", "services", "other", "forms-2000", "real-1", "real-2",
        "real-3", "real-4", "real-5", "real-6", "real-7", "real-8", "real-9"));
