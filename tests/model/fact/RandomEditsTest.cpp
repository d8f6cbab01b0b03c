#include "Enterprises.h"

#include "tests/model/Damage.h"

#include <QFile>

// Whatever the user does, the variant is at every moment what a fresh calculation of its file gives.

namespace {

class RandomUser {
public:
    RandomUser(int activity, std::uint32_t seed) :
        books(activity, PeriodKind::Quarter, QDate(2012, 1, 1), Periods), m_random(seed)
    {
    }

    void step()
    {
        static constexpr void (RandomUser::*rare[])() = {&RandomUser::insert, &RandomUser::insert, &RandomUser::insert,
            &RandomUser::remove, &RandomUser::changeEntry, &RandomUser::changeUnit, &RandomUser::changeSetting,
            &RandomUser::enterStatement, &RandomUser::enterNorm, &RandomUser::enterNorm, &RandomUser::rename};
        books.project->command(
            [this] { (this->*(below(2) ? &RandomUser::enterValues : rare[below(int(std::size(rare)))]))(); });
    }

    Books books;

private:
    static constexpr int Periods = 3;

    int below(int end) { return int(m_random() % std::uint32_t(end)); }
    Fixed number() { return below(8) ? Fixed::fromRaw(below(2000000)) : Fixed(); }
    int revenueFamily() const { return books.revenue().GetFamily()->GetFamilyNo(); }

    template<class Test> TVyrItem *anyRow(Test test)
    {
        const int families[] = {revenueFamily(), Family::FactCosts, Family::FactCosts, Family::FactProfitUse};
        std::vector<TVyrItem *> rows = books.project->family(families[below(4)])->rows();
        std::erase_if(rows, [&](TVyrItem *row) { return row->IsDeleted() || !test(*row); });
        return rows.empty() ? nullptr : rows[std::size_t(below(int(rows.size())))];
    }

    void enterValues()
    {
        const bool wantsUserRow = below(3) > 0;
        TVyrItem *row = anyRow([&](const TVyrItem &r) { return !r.HasChildren() && r.IsStandard() != wantsUserRow; });
        for (int count = 0; row && count < 4; ++count) {
            const auto columns = row->rowClass().columns;
            const int code = columns[std::size_t(below(int(columns.size())))].code, period = below(Periods + 1);
            if (row->CanStoreValue(period, code))
                row->SetData(period, code, number());
        }
    }
    void enterStatement()
    {
        const int period = 1 + below(Periods);
        line(*books.project, StatementGroup::Report, below(2) ? 2110 : 2120, period)
            .SetData(period, 0, number() * Fixed::whole(50 * period));
        books.row(below(2) ? StockLine::Materials : StockLine::FinishedGoods).SetData(period, 0, number());
    }
    void enterNorm()
    {
        const auto normsOf = [](TVyrItem &row) {
            return dynamic_cast<TExpensesItem *>(&row) ? static_cast<TExpensesItem &>(row).MasterList() : nullptr;
        };
        TVyrItem *resource =
            anyRow([&](TVyrItem &row) { return normsOf(row) && row.goesByNorms() && row.branches().empty(); });
        TVyrItem *product = &books.revenue();
        while (!product->branches().empty())
            product = product->branches()[std::size_t(below(int(product->branches().size())))];
        for (int period = 1; resource && !product->IsStandard() && period <= Periods; ++period)
            normsOf(*resource)->ensure(*product).SetValue(period, NormValue::Entered, below(30) / 10.0);
    }
    void insert()
    {
        TVyrItem *parent = anyRow([](const TVyrItem &row) {
            return row.GetLevel() < 4 && row.GetGroupNo() != RowGroup::Costs && !row.importKey()
                && !row.HasEcoFlag(EcoFlag::Section);
        });
        if (!parent)
            return;
        const int unit = below(2) ? parent->GetUnitCode() : UnitCode::Kilogram;
        if (parent->GetGroupNo() == RowGroup::Revenue)
            books.addProduct(*parent, u"Продукт", unit);
        else if (parent->GetFamily()->GetFamilyNo() == Family::FactProfitUse)
            books.add(*parent, "TOneDataEcoItem", {EcoFlag::Leaf});
        else if (parent->HasEcoFlag(EcoFlag::Material) && books.project->makesProducts())
            books.addMaterial(*parent, u"Материал", unit);
        else if (parent->HasEcoFlag(EcoFlag::Staff))
            books.addStaff(*parent, u"Работники");
        else
            books.addCost(*parent, u"Затраты");
    }
    void remove()
    {
        if (TVyrItem *row = anyRow([](const TVyrItem &r) { return !r.IsStandard(); }))
            deleteRow(*row);
    }
    void rename()
    {
        if (TVyrItem *row = anyRow([](const TVyrItem &r) { return r.CanRename(); }))
            row->SetName(QString::number(below(100)));
    }
    void changeEntry()
    {
        TVyrItem *group = anyRow([](const TVyrItem &row) { return row.HasEcoFlag(EcoFlag::Group); });
        if (auto *materials = dynamic_cast<TExpensesItem *>(group); materials && below(3) == 0)
            materials->SetNormsInMoney(below(2));
        else if (group)
            group->SetInTotal(Entry(below(3)));
    }
    void changeUnit()
    {
        if (TVyrItem *row = anyRow([](const TVyrItem &r) { return r.GetUnitCode() > 0; }))
            row->GetUnitCode() == UnitCode::Tonne ? row->SetNewUnitValue(UnitCode::Kilogram, 1000)
                                                  : row->SetNewUnitValue(UnitCode::Tonne, 0.001);
    }
    void changeSetting()
    {
        switch (below(5)) {
        case 0: return books.calculateStocks(below(3) > 0);
        case 1: return books.project->SetCostSharing(1 + below(6));
        case 2: return books.project->SetOption200(below(2));
        case 3:
            return books.revenue().SetEcoFlags({EcoFlag::CommonUnit}, books.revenue().HasCommonUnit() && below(3) > 0);
        default: return books.project->SetActiveFactor(below(2) ? revenueFamily() : Family::FactCosts, below(3));
        }
    }

    std::mt19937 m_random;
};

using Wishes = ProjectCreateStruct;
class RandomEdits : public testing::TestWithParam<int> { };

} // namespace

TEST_P(RandomEdits, LeaveWhatOpeningTheFileGives)
{
    for (std::uint32_t seed = 1; seed <= 2; ++seed) {
        RandomUser user(GetParam(), seed);
        for (int step = 0; step < 120; ++step) {
            user.step();
            ASSERT_TRUE(sameFigures(*user.books.project, *user.books.reopened()))
                << "seed " << seed << ", step " << step;
        }
    }
}

TEST_P(RandomEdits, MakeFilesThatDamageDoesNotTurnIntoACrash)
{
    RandomUser user(GetParam(), 7);
    for (int step = 0; step < 100; ++step)
        user.step();
    user.books.project->SaveToFile(user.books.fileName());
    QFile file(user.books.fileName());
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    const QByteArray whole = file.readAll();
    std::mt19937 random(1);
    int refused = 0;
    for (int attempt = 0; attempt < 40; ++attempt) {
        file.resize(0);
        file.write(attempt % 2 ? damaged(whole, random) : withWrongBytes(whole, random));
        file.flush();
        try {
            allFigures(*openVariant(file.fileName(), &user.books.host));
        } catch (const Error &) {
            ++refused;
        }
    }
    EXPECT_GT(refused, 0);
}

TEST_P(RandomEdits, MakeVariantsWhoseTotalsArriveInAnother)
{
    const std::vector<QDate> dates = {{2012, 4, 1}, {2012, 7, 1}, {2012, 10, 1}};
    for (std::uint32_t seed = 1; seed <= 8; ++seed) {
        RandomUser user(GetParam(), seed);
        for (int step = 0; step < 80; ++step)
            user.step();
        Books target(GetParam(), PeriodKind::Quarter, QDate(2012, 1, 1), int(dates.size()));
        target.removeSamples();
        user.books.project->JoinTo(*target.project, {.dates = dates});
        for (RowKey key : {TotalRow::Revenue, TotalRow::Costs, FactProfitUseRow::Total})
            EXPECT_EQ(target.of(key), user.books.of(key)) << "seed " << seed << ", group " << key.group;
        EXPECT_TRUE(sameFigures(*target.project, *target.reopened())) << "seed " << seed;
    }
}

INSTANTIATE_TEST_SUITE_P(EachActivity, RandomEdits,
    testing::Values(Wishes::Production, Wishes::Agriculture, Wishes::Trade, Wishes::Services, Wishes::OtherActivity));
