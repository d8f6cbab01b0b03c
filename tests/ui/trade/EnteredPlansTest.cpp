#include "PlanWindows.h"

#include "model/economy/resources/MaterialCodes.h"
#include "model/names/AssetRows.h"
#include "model/names/CostRows.h"
#include "model/names/ForecastRows.h"
#include "model/names/LoanRows.h"
#include "model/names/PartnerRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/partners/TermsCodes.h"
#include "model/plan/assets/AssetCodes.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/trade/PlanGoodsItems.h"

#include <QSpinBox>

using namespace Qt::StringLiterals;

// Two plans of eight quarters, from the first entry to the forecast balance. The figures were worked out by hand.

namespace {

Numbers eachQuarter(double value) { return Numbers(8, value); }
Numbers byYear(double first, double second) { return {first, first, first, first, second, second, second, second}; }
const Numbers repaidNextQuarter = {0, 100, 100, 100, 100, 100, 100, 100};

class WholePlan : public PlanWindows {
protected:
    struct Figure {
        RowKey row;
        int code;
        Numbers values;
    };

    void begin(int activity, const std::vector<std::pair<int, double>> &openingBalance)
    {
        project = &create(PeriodKind::Quarter, 2013, 2014, activity, false);
        TPrimaryGridForm &form = window(View::Balance);
        click(form, u"Р+"_s);
        unfold(form);
        for (const auto &[line, value] : openingBalance)
            enterLine(form, {Family::Balance, StatementGroup::Balance, line}, 0, {value});
    }

    static Steps withLife(const QString &name, int years)
    {
        return naming(name, {}, [years](QDialog &dialog) { dialog.findChild<QSpinBox *>()->setValue(years); });
    }
    void addOldAsset(const QString &group, const QString &name, int years, double cost, double wear)
    {
        TPrimaryGridForm &form = window(View::OpeningAssets);
        add(form, group, withLife(name, years));
        enter(form, name, 0, cost);
        enter(form, name, 1, wear);
    }

    static void employ(TPrimaryGridForm &form, const QString &name, const Numbers &persons, double pay)
    {
        enterLine(form, name, 1, persons);
        enterLine(form, name, 2, eachQuarter(pay));
    }

    void payInTwoParts(int page, double atOnce, const QString &later, const QString &repayment)
    {
        TPrimaryGridForm &form = window(View::PaymentTerms);
        form.showPage(page);
        enterLine(form, u"оплачено в периоде"_s, 0, eachQuarter(atOnce));
        enterLine(form, later, 0, eachQuarter(100 - atOnce));
        enterLine(form, repayment, 0, repaidNextQuarter);
    }

    void expectFigures(const std::vector<Figure> &figures) const
    {
        for (const auto &[key, code, values] : figures) {
            const TVyrItem &row = requireRow(*project, key);
            EXPECT_TRUE(areNear(TestPlan::amounts(row, code), values, 1)) << qPrintable(row.GetName()) << ' ' << code;
        }
    }

    Numbers vatPaid() const
    {
        Numbers paid = TestPlan::amounts(requireRow(*project, ForecastRow::VatDue));
        const Numbers setOff = TestPlan::amounts(requireRow(*project, ForecastRow::VatSetOff));
        std::ranges::transform(paid, setOff, paid.begin(), std::minus());
        return paid;
    }

    // As its window shows it, from the opening day on.
    void expectForecast(const std::vector<std::pair<RowKey, Numbers>> &lines)
    {
        click(window(View::Forecast), u"И"_s);
        const TableModel &table = window(View::Forecast).table();
        for (const auto &[key, values] : lines) {
            const int row = table.indexOf(requireRow(*project, key)).value();
            Numbers shown;
            for (int column = table.fixedCols(); column < table.colCount(); ++column)
                shown.push_back(double(table.shownValue({column, row}).toReal()));
            EXPECT_TRUE(areNear(shown, values, 1)) << "line " << key.ident;
        }
    }

    void takePictures(const QString &name, std::initializer_list<int> kinds)
    {
        for (int kind : kinds)
            picture(window(kind), name + QString::number(kind));
        if (const QString pictures = qEnvironmentVariable("TARVIK_PICTURES"); !pictures.isEmpty())
            project->SaveToFile(QDir(pictures).filePath(name + u".pln"_s)); // to open in the program
    }

    TProject *project = nullptr;
};

TEST_F(WholePlan, OfAShop)
{
    const QString kettles = u"Чайник"_s, groats = u"Крупа"_s;
    begin(ProjectCreateStruct::Trade,
        {{1220, 1800000}, {2140, 1240000}, {2410, 500000}, {2400, 500000}, {2600, 700000}, {4100, 1000000},
            {4700, 2340000}, {6210, 900000}});
    addOldAsset(u"Здания"_s, u"Магазин"_s, 20, 2400000, 600000);

    TPrimaryGridForm &goods = window(View::Goods);
    add(goods, {}, naming(kettles));
    add(goods, kettles, naming(groats, u"Выручка от реализации товаров"_s, [](QDialog &dialog) {
        fill(dialog, u"Ставка НДС"_s, u"10"_s);
    }));
    enterLine(goods, kettles, 0, {2000, 2200, 2400, 3000, 2000, 2400, 2500, 3000});
    enterLine(goods, kettles, 1, {2100, 2100, 2300, 3100, 2000, 2300, 2500, 3200});
    enterLine(goods, groats, 0, {60000, 60000, 65000, 70000, 60000, 62000, 66000, 70000});
    enterLine(goods, groats, 1, {58000, 61000, 64000, 72000, 59000, 62000, 65000, 73000});

    TPrimaryGridForm &stocks = window(View::GoodsStocks);
    enter(stocks, kettles, 0, 800);
    enter(stocks, kettles, 1, 640000);
    enter(stocks, groats, 0, 20000);
    enter(stocks, groats, 1, 600000);
    enterLine(window(View::GoodsPurchases), kettles, 2, byYear(820, 860));
    enterLine(window(View::GoodsPurchases), groats, 2, byYear(31, 33));
    enterLine(window(View::GoodsSales), kettles, 2, byYear(1300, 1350));
    enterLine(window(View::GoodsSales), groats, 2, byYear(42, 45));
    enterLine(window(View::GoodsLosses), kettles, 0, {0, 0, 0, 20});
    enterLine(window(View::GoodsLosses), groats, 0, eachQuarter(300));

    employ(window(View::TradeStaff), u"Сотрудники 1"_s, eachQuarter(6), 75000);
    employ(window(View::TradeStaff), u"Персонал"_s, eachQuarter(1), 150000);
    enterLine(window(View::TradeCosts), CostRow::ThirdPartyServices, 0, eachQuarter(240000));
    enterLine(
        window(View::TradeCosts), CostRow::Advertising, 0, {50000, 50000, 50000, 120000, 50000, 50000, 50000, 120000});
    enterLine(unfolded(View::OtherActivity), OperationRow::BankCharges, 0, eachQuarter(12000));

    TPrimaryGridForm &loans = window(View::Loans);
    choose(loans, u"&Добавить"_s, [](QDialog &dialog) {
        fill(dialog, u"Кредитующая"_s, u"Банк"_s);
        fill(dialog, u"с:"_s, u"3"_s);
        fill(dialog, u"по:"_s, u"4"_s);
        fill(dialog, u"Годовая"_s, u"8"_s);
        fill(dialog, u"Использование"_s, u"текущее"_s);
        confirm(dialog);
    });
    enter(loans, u"Получение кредита"_s, 2, 500000);
    enter(loans, u"Возврат кредита"_s, 3, 500000);
    enterLine(window(View::Rates), RateRow::Refinancing, 0, eachQuarter(2.0625));

    enterLine(unfolded(View::Receivables), DebtRow::ShortByPartner, 0, {500000});
    enterLine(unfolded(View::Payables), DebtRow::ForMaterials, 0, {900000});
    payInTwoParts(0, 70, u"с последующей оплатой"_s, u"Погашение кредиторской задолженности"_s);
    payInTwoParts(1, 80, u"краткосрочная задолженность"_s, u"краткосрочной"_s);
    takePictures(u"shop"_s,
        {View::Goods, View::GoodsPurchases, View::GoodsSales, View::TradeCosts, View::GoodsStocks, View::GoodsLosses,
            View::TradeStaff});

    expectFigures({
        {TotalRow::Revenue, EcoCode::Sum, {5166000, 5292000, 5678000, 7054000, 5355000, 5895000, 6300000, 7605000}},
        {CostRow::Wages, EcoCode::Sum, {600000, 600000, 600000, 600000, 600000, 600000, 600000, 600000}},
        {AssetRow::Total, EcoCode::Sum, {30000, 30000, 30000, 30000, 30000, 30000, 30000, 30000}},
        {GoodsRow::Total, GoodsCode::CostOfSales,
            {3484103, 3613000, 3870000, 4774000, 3598390, 4024000, 4295000, 5161000}},
        {TotalRow::Costs, EcoCode::ReportedSum,
            {4593920, 4722735, 4979652, 5943475, 4707548, 5133075, 5403992, 6339415}},
        {GoodsRow::Total, PlanGoodsCode::LostValue, {9197, 9300, 9300, 25700, 9710, 9900, 9900, 9900}},
        {LoanServiceRow::Interest, EcoCode::Sum, {0, 0, 10000, 10000, 0, 0, 0, 0}},
        {OperationRow::RoubleInterest, EcoCode::Sum, {0, 0, 10000, 10000, 0, 0, 0, 0}},
        {LoanServiceRow::NationalInterestWithinNorm, EcoCode::Sum, {0, 0, 10000, 10000, 0, 0, 0, 0}},
        {OperationRow::Result, EcoCode::Sum, {-12000, -12000, -22000, -22000, -12000, -12000, -12000, -12000}},
        {ProfitRow::BeforeTax, EcoCode::Sum, {550882, 547965, 667048, 1062825, 625742, 740025, 874108, 1243685}},
        {ProfitRow::TaxBase, EcoCode::Sum, {550882, 547965, 667048, 1062825, 625742, 740025, 874108, 1243685}},
        {TaxRow::FromProfit, EcoCode::Sum, {110176, 109593, 133410, 212565, 125148, 148005, 174822, 248737}},
        {ProfitRow::Net, EcoCode::Sum, {440706, 438372, 533638, 850260, 500594, 592020, 699286, 994948}},
        {TaxRow::Contributions, EcoCode::Sum, {180000, 180000, 180000, 170400, 180000, 180000, 180000, 180000}},
        {TaxRow::IncomeTax, EcoCode::Sum, {78000, 78000, 78000, 78000, 78000, 78000, 78000, 78000}},
        {TaxRow::PropertyTax, EcoCode::Sum, {9818, 9735, 9652, 9075, 9158, 9075, 8992, 8415}},
        {TaxRow::VatOnSales, EcoCode::Sum, {735000, 747600, 807000, 1027800, 751500, 837900, 900000, 1106100}},
        {TaxRow::VatOnResources, EcoCode::Sum, {481200, 510720, 555740, 659800, 507600, 576120, 604800, 695400}},
        {TaxRow::VatOnOtherCosts, EcoCode::Sum, {52200, 52200, 52200, 64800, 52200, 52200, 52200, 64800}},
        {PartnerRow::Sales, CashLine::Received,
            {5220800, 6011880, 6395920, 7762440, 6501560, 6607620, 7106580, 8408880}},
        {PartnerRow::Purchases, CashLine::Paid,
            {3686840, 4116664, 4429534, 5064482, 4532260, 4542564, 4858796, 5389620}},
        {PaymentRow::Wages, TaxCode::Paid, {348000, 522000, 522000, 522000, 522000, 522000, 522000, 522000}},
        {TaxRow::IncomeTax, TaxCode::Paid, {52000, 78000, 78000, 78000, 78000, 78000, 78000, 78000}},
        {TaxRow::Contributions, TaxCode::Paid, {120000, 180000, 180000, 173600, 176800, 180000, 180000, 180000}},
        {TaxRow::PropertyTax, TaxCode::Paid, {0, 9818, 9735, 9652, 9075, 9158, 9075, 8992}},
        {TaxRow::FromProfit, TaxCode::Paid, {73451, 109787, 125471, 186180, 154287, 140386, 165883, 224099}},
        {GoodsRow::Total, PlanGoodsCode::StockValue,
            {1246700, 1288400, 1392100, 1222400, 1314300, 1390400, 1413500, 1132600}},
    });
    EXPECT_TRUE(areNear(vatPaid(), {201600, 184680, 199060, 303200, 191700, 209580, 243000, 345900}, 1));
    expectForecast({
        {ForecastRow::FixedAssets, {1800000, 1770000, 1740000, 1710000, 1680000, 1650000, 1620000, 1590000, 1560000}},
        {ForecastRow::Stocks, {1240000, 1246700, 1288400, 1392100, 1222400, 1314300, 1390400, 1413500, 1132600}},
        {ForecastRow::Receivables, {500000, 1180200, 1207920, 1297000, 1616360, 1221300, 1346580, 1440000, 1742220}},
        {ForecastRow::Cash, {700000, 1084709, 1541440, 2529360, 3007886, 3491123, 4062856, 4758482, 5981951}},
        {ForecastRow::Assets, {4240000, 5281609, 5777760, 6928460, 7526646, 7676723, 8419836, 9201982, 10416771}},
        {ForecastRow::Capital, {1000000, 1000000, 1000000, 1000000, 1000000, 1000000, 1000000, 1000000, 1000000}},
        {ForecastRow::EarlierProfit, {2340000, 2340000, 2340000, 2340000, 2340000, 2340000, 2340000, 2340000, 2340000}},
        {ForecastRow::PlannedProfit, {0, 440706, 879078, 1412716, 2262976, 2763570, 3355590, 4054876, 5049824}},
        {ForecastRow::ShortTermLoans, {0, 0, 0, 500000, 0, 0, 0, 0, 0}},
        {ForecastRow::Payables, {900000, 1500903, 1558682, 1675744, 1923670, 1573153, 1724246, 1807106, 2026947}},
        {ForecastRow::Liabilities, {4240000, 5281609, 5777760, 6928460, 7526646, 7676723, 8419836, 9201982, 10416771}},
    });
    EXPECT_EQ(problemsOf(*project), std::vector<std::string>());
}

TEST_F(WholePlan, OfAGarage)
{
    const QString repairs = u"Ремонт"_s, checks = u"Диагностика"_s, parts = u"Запчасти"_s, lift = u"Подъемник"_s;
    const QString machines = u"Машины и оборудование"_s;
    begin(ProjectCreateStruct::Services,
        {{1220, 900000}, {2110, 60000}, {2600, 400000}, {4100, 100000}, {4700, 1260000}});
    addOldAsset(machines, u"Оборудование"_s, 5, 1500000, 600000);

    TPrimaryGridForm &investments = window(View::Investments);
    add(investments, machines, withLife(lift, 10));
    enterLine(investments, lift, 0, {0, 2400000});
    const GridCell date{1, cellOf(investments, lift).row};
    const CellText commissioning{date, investments.table().choices(date).at(2)};
    EXPECT_FALSE(investments.grid().store({&commissioning, 1}));
    enterLine(unfolded(View::OtherCashFlows), u"Вклады учредителей"_s, 0, {0, 2500000});

    TPrimaryGridForm &services = window(View::ServiceRevenue);
    add(services, {}, naming(repairs));
    add(services, repairs, naming(checks, u"Выручка от реализации"_s));
    enterLine(services, repairs, 1, {400, 450, 600, 650, 550, 650, 700, 750});
    enterLine(services, repairs, 2, byYear(4000, 4200));
    enterLine(services, checks, 2, eachQuarter(1000));
    enterLine(services, checks, 1, {200, 300, 500, 500, 450, 500, 550, 550});

    TPrimaryGridForm &materials = window(View::ServiceMaterials);
    add(materials, {}, naming(parts));
    enterLine(materials, parts, 0, {400000, 450000, 600000, 650000, 570000, 670000, 720000, 770000});
    enterLine(materials, parts, 1, {420000, 460000, 620000, 640000, 580000, 680000, 720000, 750000});
    enter(window(View::MaterialStocks), parts, 0, 60000);

    TPrimaryGridForm &staff = window(View::Staff);
    add(staff, requireRow(*project, CostRow::DirectWages).GetName(), naming(u"Механики"_s));
    add(staff, requireRow(*project, CostRow::OverheadWages).GetName(), naming(u"Контора"_s));
    employ(staff, u"Механики"_s, {7, 7, 8, 8, 8, 8, 8, 8}, 90000);
    employ(staff, u"Контора"_s, eachQuarter(2), 120000);
    enterLine(window(View::ServiceCosts), CostRow::ThirdPartyServices, 0, eachQuarter(250000));
    payInTwoParts(0, 90, u"краткосрочная задолженность"_s, u"краткосрочной"_s);
    takePictures(u"garage"_s,
        {View::ServiceRevenue, View::ServiceMaterials, View::MaterialStocks, View::ServiceCosts, View::Staff});

    expectFigures({
        {TotalRow::Revenue, EcoCode::Sum, {1800000, 2100000, 2900000, 3100000, 2760000, 3230000, 3490000, 3700000}},
        {CostRow::Materials, EcoCode::Sum, {400000, 450000, 600000, 650000, 570000, 670000, 720000, 770000}},
        {CostRow::Wages, EcoCode::Sum, {870000, 870000, 960000, 960000, 960000, 960000, 960000, 960000}},
        {AssetRow::Total, EcoCode::Sum, {75000, 135000, 135000, 135000, 135000, 135000, 135000, 135000}},
        {TotalRow::Costs, EcoCode::ReportedSum,
            {1860744, 1974828, 2243684, 2305341, 2218139, 2317768, 2367396, 2414798}},
        {ProfitRow::BeforeTax, EcoCode::Sum, {-60744, 125172, 656316, 794659, 541861, 912232, 1122604, 1285202}},
        {ProfitRow::TaxBase, EcoCode::Sum, {-60744, 125172, 656316, 794659, 541861, 912232, 1122604, 1285202}},
        {TaxRow::FromProfit, EcoCode::Sum, {0, 25034, 131263, 158932, 108372, 182446, 224521, 257040}},
        {ProfitRow::Net, EcoCode::Sum, {-60744, 100138, 525053, 635727, 433489, 729786, 898083, 1028162}},
        {TaxRow::Contributions, EcoCode::Sum, {261000, 261000, 288000, 288000, 288000, 288000, 288000, 288000}},
        {TaxRow::IncomeTax, EcoCode::Sum, {113100, 113100, 124800, 124800, 124800, 124800, 124800, 124800}},
        {TaxRow::PropertyTax, EcoCode::Sum, {4744, 8828, 10684, 22341, 15139, 14768, 14396, 11798}},
        {TaxRow::VatOnSales, EcoCode::Sum, {324000, 378000, 522000, 558000, 496800, 581400, 628200, 666000}},
        {TaxRow::VatOnResources, EcoCode::Sum, {75600, 82800, 111600, 115200, 104400, 122400, 129600, 135000}},
        {TaxRow::VatOnOtherCosts, EcoCode::Sum, {45000, 45000, 45000, 45000, 45000, 45000, 45000, 45000}},
        {TaxRow::VatOnAssets, EcoCode::Sum, {0, 432000, 0, 0, 0, 0, 0, 0}},
        {PartnerRow::Sales, CashLine::Received,
            {1911600, 2442600, 3327600, 3634400, 3296920, 3755940, 4087520, 4341220}},
        {PartnerRow::Purchases, CashLine::Paid, {495600, 542800, 731600, 755200, 684400, 802400, 849600, 885000}},
        {PartnerRow::AssetPurchases, CashLine::Paid, {0, 2832000, 0, 0, 0, 0, 0, 0}},
        {PaymentRow::Wages, TaxCode::Paid, {504600, 756900, 809100, 835200, 835200, 835200, 835200, 835200}},
        {TaxRow::IncomeTax, TaxCode::Paid, {75400, 113100, 120900, 124800, 124800, 124800, 124800, 124800}},
        {TaxRow::Contributions, TaxCode::Paid, {174000, 261000, 279000, 288000, 288000, 288000, 288000, 288000}},
        {TaxRow::PropertyTax, TaxCode::Paid, {0, 4744, 8828, 10684, 22341, 15139, 14768, 14396}},
        {TaxRow::FromProfit, TaxCode::Paid, {0, 16690, 95854, 149709, 125225, 157755, 210496, 246201}},
        {InvestmentRow::Total, InvestCode::Commissioned, {0, 2400000, 0, 0, 0, 0, 0, 0}},
        {CostRow::Materials, Material::StockSum, {80000, 90000, 110000, 100000, 110000, 120000, 120000, 100000}},
    });
    EXPECT_TRUE(areNear(vatPaid(), {203400, 0, 183600, 397800, 347400, 414000, 453600, 486000}, 1));
    expectForecast({
        {ForecastRow::FixedAssets, {900000, 825000, 3090000, 2955000, 2820000, 2685000, 2550000, 2415000, 2280000}},
        {ForecastRow::Stocks, {60000, 80000, 90000, 110000, 100000, 110000, 120000, 120000, 100000}},
        {ForecastRow::VatOnPurchases, {0, 0, 181800, 0, 0, 0, 0, 0, 0}},
        {ForecastRow::Receivables, {0, 212400, 247800, 342200, 365800, 325680, 381140, 411820, 436600}},
        {ForecastRow::Cash, {400000, 563600, 683966, 1487685, 2265692, 2840246, 3663892, 4679948, 5846572}},
        {ForecastRow::Assets, {1360000, 1681000, 4293566, 4894885, 5551492, 5960926, 6715032, 7626768, 8663172}},
        {ForecastRow::Capital, {100000, 100000, 2600000, 2600000, 2600000, 2600000, 2600000, 2600000, 2600000}},
        {ForecastRow::EarlierProfit, {1260000, 1260000, 1260000, 1260000, 1260000, 1260000, 1260000, 1260000, 1260000}},
        {ForecastRow::PlannedProfit, {0, -60744, 39394, 564447, 1200174, 1633663, 2363449, 3261532, 4289694}},
        {ForecastRow::Payables, {0, 381743, 394172, 470438, 491318, 467262, 491583, 505236, 513477}},
        {ForecastRow::Liabilities, {1360000, 1681000, 4293566, 4894885, 5551492, 5960926, 6715032, 7626768, 8663172}},
    });
    EXPECT_EQ(problemsOf(*project), std::vector<std::string>());
}

} // namespace
