#pragma once

#include "tests/model/Books.h"

#include "model/economy/resources/MaterialCodes.h"
#include "model/economy/revenue/GoodsItem.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/names/ProfitRows.h"
#include "model/names/StatementRows.h"

using Values = Books::Values;
using Texts = std::vector<std::string>;

namespace UnitCode {
constexpr int Kilogram = 166, Tonne = 168, Piece = 796;
}

// A joinery in two quarters, kept by double entry. Boards and the assemblers' wages go by norms.
struct Joinery : Books {
    Joinery() : Books(ProjectCreateStruct::Production, PeriodKind::Quarter, QDate(2012, 1, 1), 2)
    {
        removeSamples();
        calculateStocks();
        enterReport(2110, {1300, 2720});
        enterReport(2120, {760, 1594});
        enterReport(2210, {30, 70});
        enterReport(2220, {100, 200});
        enterReport(2330, {10, 20});
        enterReport(2410, {81, 168});
        enter(StockLine::Materials, {110, 110});
        enter(StockLine::FinishedGoods, {90, 80});
        enterProducts();
        enterMaterials();
        enterOtherCosts();
    }

    void enterProducts()
    {
        joinery = &addProduct(revenue(), u"Столярные изделия");
        doors = &addProduct(*joinery, u"Двери");
        windows = &addProduct(*joinery, u"Окна");
        shutters = &addProduct(revenue(), u"Ставни");
        enter(*doors, ProductCode::Stock, {10}, 0);
        enter(*doors, ProductCode::Produced, {120, 100});
        enter(*windows, ProductCode::Produced, {50, 50});
        enter(*shutters, ProductCode::Produced, {0, 20});
        enterBoth(*doors, {800, 880}, {100, 110});
        enterBoth(*windows, {500, 500}, {50, 50});
        enterBoth(*shutters, {0, 40}, {0, 10});
    }

    void enterMaterials()
    {
        using namespace Material;
        setEntry(CostRow::RawMaterials, Entry::Unit);
        boards = &addMaterial(row(CostRow::RawMaterials), u"Доска");
        enterNorms(*boards, *doors, {0.5, 0.5});
        enterNorms(*boards, *windows, {0.8, 0.8});
        enterNorms(*boards, *shutters, {0, 0.5});
        enter(*boards, StockQuantity, {50}, 0);
        enter(*boards, StockSum, {100}, 0);
        buy(*boards, {220, 200}, {110, 100});
        enter(*boards, UsedSum, {200, 200});
        enter(*boards, SoldQuantity, {10});
        enter(*boards, SoldAtCost, {20});

        TVyrItem &power = addMaterial(row(CostRow::Energy), u"Электроэнергия");
        buy(power, {30, 30}, {3000, 3000});
        enterBoth(power, {30, 30}, {3000, 3000});
        hinges = &addMaterial(row(CostRow::Components), u"Петли");
        buy(*hinges, {40, 40}, {400, 400});
        enterBoth(*hinges, {30, 40}, {300, 400});
    }

    void enterOtherCosts()
    {
        setEntry(CostRow::DirectWages, Entry::Unit);
        assemblers = &addStaff(row(CostRow::DirectWages), u"Сборщики");
        enterNorms(*assemblers, *doors, {1, 1});
        enterNorms(*assemblers, *windows, {1.2, 1.2});
        enterNorms(*assemblers, *shutters, {0, 1});
        enter(*assemblers, EcoCode::Quantity, {5, 5});
        enterBoth(addStaff(row(CostRow::OverheadWages), u"Водители"), {60, 60}, {2, 2});
        enterBoth(row(CostRow::AuxiliaryWages), {40, 40}, {1, 1});
        enterBoth(row(CostRow::ManagementWages), {100, 100}, {2, 2});
        enter(addCost(row(CostRow::OtherVariable), u"Доставка сырья"), EcoCode::Sum, {20, 20});
        rent = &addCost(row(CostRow::Overheads), u"Аренда");
        enter(*rent, EcoCode::Sum, {90, 90});
        enter(addCost(row(CostRow::Taxes), u"Госпошлина"), EcoCode::Sum, {6, 0});
        enter(CostRow::DirectContributions, {54, 54});
        enter(CostRow::Depreciation, {50, 50});
        enter(CostRow::OverheadContributions, {60, 60});
        enter(CostRow::Advertising, {30, 40});
    }

    void buy(TVyrItem &material, const Values &sums, const Values &quantities)
    {
        enter(material, Material::BoughtQuantity, quantities);
        enter(material, Material::BoughtSum, sums);
    }

    TVyrItem *joinery, *doors, *windows, *shutters, *boards, *hinges, *assemblers, *rent;
};

// Every value that the economic rows of a variant answer, as lines that can be compared.
inline Texts allFigures(const TProject &variant, int firstPeriod = 0)
{
    constexpr int codes[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 10, 11, 12, 14, 15, 37, 38, 39, 50, 51, 100, 101, 102, 151, 152,
        153, 154, 155, 156, 157, 158, 160, 163, 185};
    Texts lines = Books::problemsOf(variant);
    for (int number : {Family::FactRevenue, Family::Goods, Family::FactCosts, Family::FactProfit, Family::FactProfitUse,
             Family::Totals, Family::ReportAddition}) {
        const TFamily *family = variant.family(number);
        for (const TVyrItem *row : family ? family->displayOrder() : std::vector<TVyrItem *>()) {
            std::string line = std::to_string(number) + '/' + std::to_string(row->GetGroupNo()) + '/'
                + std::to_string(row->GetIdentNo()) + ' ' + row->GetName().toStdString() + " unit "
                + std::to_string(row->GetUnitCode());
            for (int code : codes) {
                for (int period = firstPeriod; period <= row->lastPeriod(); ++period) {
                    if (const Fixed value = row->GetData(period, code); value != Fixed())
                        line += ' ' + std::to_string(code) + '@' + std::to_string(period) + '='
                            + std::to_string(value.raw());
                }
            }
            lines.push_back(line);
        }
    }
    return lines;
}

inline testing::AssertionResult sameFigures(const Texts &first, const Texts &second)
{
    const auto [left, right] = std::ranges::mismatch(first, second);
    if (left == first.end() && right == second.end())
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << '\n'
                                       << (left == first.end() ? "" : *left) << '\n'
                                       << (right == second.end() ? "" : *right);
}
inline testing::AssertionResult sameFigures(const TProject &a, const TProject &b)
{
    return sameFigures(allFigures(a), allFigures(b));
}
