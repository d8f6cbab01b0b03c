#include "Importing.h"

#include "model/cashflow/FactInputFlowFamily.h"

namespace {

struct ImportedFlows : Importing {
    void importPeriod(const QString &version, const QString &dates, const QString &lines)
    {
        imported(head(ProjectCreateStruct::Services, version).replace(u"01.01.2012|31.03.2012"_s, dates)
            + u"[Денежные средства]|"_s + lines);
    }
    TFactInputFlowFamily &flows() const { return familyOf<TFactInputFlowFamily>(*variant, Family::CashFlow); }
    Values ofCode(int code, int column = FlowCode::Reported) const
    {
        return money(*flows().FindRowByCode(flows().GetFormEdition(1), code), column);
    }
    Values ofIdent(int ident) const { return money(*flows().lineAt(1, ident)); }
};

} // namespace

TEST_F(ImportedFlows, ShowEachLineOfTheFile)
{
    for (const char *name : {"bakery", "poultry-farm", "stationer", "laundry", "wharf", "railway", "holding"}) {
        imported(sample(name));
        TFEDFile file(sample(name));
        int period = 0, seen = 0;
        for (const FedBlock &block : file.blocks) {
            ++period;
            file.forLines(block, u"Денежные средства", [&](const FedLine &line) {
                const auto &shown = *flows().FindRowByCode(flows().GetFormEdition(period), line.integer(0).value());
                const int holder = shown.GetIdentNo() == FlowLine::Opening ? flows().openingPeriod(period) : period;
                for (int column : FlowCode::columns)
                    EXPECT_EQ(shown.GetData(holder, column), line.amount(1 + column, variant->scaleValue))
                        << name << ", line " << shown.Code;
                ++seen;
            });
        }
        EXPECT_GT(seen, 0) << name;
    }
}

TEST_F(ImportedFlows, KeepTotalsThatDisagreeWithTheirParts)
{
    imported(sample("holding"));
    const Texts found = problems();
    ASSERT_EQ(found.size(), 2u);
    for (const auto &[problem, difference] : {std::pair(found[0], u"4248"), std::pair(found[1], u"750000")}) {
        EXPECT_TRUE(problem.starts_with("11715")) << problem;
        EXPECT_TRUE(QString::fromStdString(problem).remove(u'\u00a0').contains(QStringView(difference))) << problem;
    }
}

TEST_F(ImportedFlows, OfOldCodesFillTheFormOf2003)
{
    imported(sample("tannery"));
    variant->SaveToFile(path("old.var"));
    const Owned<TProject> reopened = openVariant(path("old.var"), manager.get());
    for (TProject *one : {variant, reopened.get()}) {
        variant = one;
        const std::pair<int, double> lines[] = {{20, 4280}, {120, 3195}, {170, 205}, {190, 60}, {200, 1085},
            {340, -700}, {360, 590}, {410, 240}, {420, 625}, {430, 865}};
        for (const auto &[code, amount] : lines)
            EXPECT_EQ(ofCode(code), Values{amount}) << code;
        const std::pair<int, double> shownForIt[] = {{300, 4100}, {500, 180}, {1710, 45}, {1730, 160}};
        for (const auto &[ident, amount] : shownForIt)
            EXPECT_EQ(ofIdent(ident), Values{amount}) << ident;
        EXPECT_TRUE(flows().lineAt(1, FlowLine::TaxesFromCustomers)->IsDeleted());
    }
}

TEST_F(ImportedFlows, OfTheFormOf2003ShowNoFurtherRows)
{
    imported(sample("laundry"));
    for (int ident : {FlowLine::FromCustomers, FlowLine::DividendsAndInterest})
        EXPECT_TRUE(flows().lineAt(1, ident)->parts().empty()) << ident;
}

TEST_F(ImportedFlows, AreReadByTheVersionAndTheDate)
{
    importPeriod(u"2.0"_s, u"01.01.2005|31.12.2005"_s, u"160;5|180;7|120;99"_s);
    EXPECT_EQ(std::pair(ofCode(190), ofCode(120)), std::pair(Values{12}, Values{12}));
    importPeriod(u"2.1"_s, u"01.01.2002|31.12.2002"_s, u"160;5"_s);
    EXPECT_EQ(ofCode(190), Values{5});
    importPeriod(u"2.1"_s, u"01.01.2005|31.12.2005"_s, u"160;5;4|155;2|1850;1"_s);
    EXPECT_EQ(std::pair(ofCode(120), ofCode(120, FlowCode::YearBefore)), std::pair(Values{8}, Values{4}));
    EXPECT_EQ(protocol, Texts());
    importPeriod(u"1.0"_s, u"01.01.2005|31.12.2005"_s, u"160;5"_s);
    EXPECT_EQ(ofCode(190), Values{0});
}

TEST_F(ImportedFlows, GetTheirTotalsAlsoInsideAYear)
{
    importPeriod(u"2.2"_s, u"01.07.2012|30.09.2012"_s, u"4450;50|4111;600|4121;350|4221;100|4490;5"_s);
    EXPECT_EQ(std::tuple(ofCode(4100), ofCode(4400), ofCode(4500)), std::tuple(Values{250}, Values{150}, Values{205}));
    EXPECT_EQ(problems(), Texts());
}

TEST_F(ImportedFlows, LogTheirFaultyLines)
{
    importPeriod(u"2.1"_s, u"01.01.2005|31.12.2005"_s, u"x;1|1;1|;1|20;1;2;3|20;7"_s);
    EXPECT_EQ(protocol,
        (Texts{"Не найдена статья с кодом <x> (строка 12).", "Не найдена статья с кодом <1> (строка 13).",
            "Не задан код статьи (строка 14).", "Строка 15 содержит недопустимое число полей"}));
    EXPECT_EQ(ofCode(430), Values{7});
}
