#include "RandomUser.h"

// Where stocks are typed by hand, the one at the end of a period is typed as the opening stock of the next.

namespace {

using Wishes = ProjectCreateStruct;

struct StockOf {
    int typed, closing;
    std::vector<int> in, out;
};
const StockOf ofProducts{ProductCode::Stock, ProductCode::ClosingStock, {ProductCode::Produced}, {EcoCode::Quantity}},
    ofGoods{
        GoodsCode::Stock, GoodsCode::ClosingStock, {GoodsCode::BoughtQuantity}, {EcoCode::Quantity, GoodsCode::Lost}},
    quantityOfMaterials{Material::StockQuantity, Material::ClosingQuantity, {Material::BoughtQuantity},
        {Material::UsedQuantity, Material::SoldQuantity}},
    valueOfMaterials{
        Material::StockSum, Material::ClosingSum, {Material::BoughtSum}, {Material::UsedSum, Material::SoldAtCost}};

std::vector<StockOf> stocksOf(const TVyrItem &row)
{
    const std::string name = row.className();
    if (name == "TFactProductItem")
        return {ofProducts};
    if (name == "TFactGoodsItem")
        return {ofGoods};
    if (name != "TFactMaterialExpensesItem")
        return {};
    const bool isInMoney = dynamic_cast<const TExpensesItem &>(row).NormsInMoney(); // its quantities aren't checked
    return isInMoney ? std::vector{valueOfMaterials} : std::vector{quantityOfMaterials, valueOfMaterials};
}

Fixed leftBy(const TVyrItem &row, const StockOf &stock, int period)
{
    Fixed rest = row.GetData(period - 1, stock.typed);
    for (int code : stock.in)
        rest += row.GetData(period, code);
    for (int code : stock.out)
        rest = rest - row.GetData(period, code);
    return rest;
}

bool isReported(const TVyrItem &row, int period)
{
    const TErrorList &errors = row.GetFamily()->errors;
    for (int i = 0; i < errors.GetCount(); ++i) {
        if (errors[i].GroupNo == row.GetGroupNo() && errors[i].IdentNo == row.GetIdentNo()
            && errors[i].DateIndex == period)
            return true;
    }
    return false;
}

void expectWhatMovementsLeave(const TVyrItem &row)
{
    for (const StockOf &stock : stocksOf(row)) {
        for (int period : PeriodRange{1, row.lastPeriod()}) {
            const Fixed shown = row.GetData(period, stock.closing);
            if (shown == leftBy(row, stock, period))
                continue;
            EXPECT_EQ(shown, row.GetData(period, stock.typed)) << qPrintable(row.GetName()) << ", period " << period;
            EXPECT_LT(period, row.lastPeriod()) << "it can't be typed there";
            EXPECT_TRUE(isReported(row, period)) << qPrintable(row.GetName()) << ", period " << period;
        }
    }
}

class TypedStocks : public testing::TestWithParam<int> { };

} // namespace

TEST_P(TypedStocks, AreWhatTheMovementsLeaveUnlessAProblemSaysOtherwise)
{
    for (std::uint32_t seed : seeds(7)) {
        RandomUser user(GetParam(), seed);
        for (int step = 0; step < 150; ++step) {
            user.step();
            for (int family : {Family::FactRevenue, Family::Goods, Family::FactCosts}) {
                const TFamily *rows = user.books.project->family(family);
                for (const TVyrItem *row : rows ? rows->rows() : std::vector<TVyrItem *>()) {
                    if (!row->HasChildren() && !row->IsDeleted())
                        expectWhatMovementsLeave(*row);
                }
            }
            ASSERT_FALSE(HasFailure()) << "seed " << seed << ", step " << step;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(
    EachActivity, TypedStocks, testing::Values(Wishes::Production, Wishes::Agriculture, Wishes::Trade));
