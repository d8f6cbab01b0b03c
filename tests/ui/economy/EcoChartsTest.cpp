#include "tests/ui/materials/MaterialWindows.h"

namespace {

constexpr int Kilogram = 166, Piece = 796;

struct EcoCharts : MaterialWindows {
    static TGraphicReflexList &chartOf(TPrimaryGridForm &form, int column, std::initializer_list<TVyrItem *> rows)
    {
        TGraphicReflexList wanted{.valueColumn = column};
        for (TVyrItem *row : rows)
            wanted.series.emplace_back(*row, QString(), 0);
        form.RestoreGraphic(wanted);
        return *(kept = form.GetGraphicReflectors());
    }
    ~EcoCharts() override { kept.reset(); }

    static inline std::shared_ptr<TGraphicReflexList> kept;
};

TEST_F(EcoCharts, OneUnitStandsAtTheAxisAndSeveralBehindTheNames)
{
    TProject &project = plan();
    TVyrItem &flour = product(project, u"Мука"_s, 1), &bread = product(project, u"Хлеб"_s, 1);
    project.command([&] { flour.SetUnitCode(Kilogram), bread.SetUnitCode(Piece); });
    TPrimaryGridForm &sales = window(View::Sales);
    const QString money = project.GetMoneyUnitCaption();

    EXPECT_EQ(chartOf(sales, 0, {&flour, &bread}).axisCaption, money);
    EXPECT_EQ(chartOf(sales, 1, {&flour}).axisCaption, u"кг"_s);
    EXPECT_EQ(chartOf(sales, 2, {&flour}).axisCaption, money + u" / кг"_s);
    EXPECT_EQ(chartOf(sales, 1, {&flour, &bread}).series.front().caption, u"Мука, кг"_s);
    EXPECT_EQ(kept->axisCaption, QString());
}

TEST_F(EcoCharts, StaffAndNormsShowWhatTheirTablesShow)
{
    TProject &project = plan();
    TVyrItem &bread = product(project, u"Хлеб"_s, 10);
    TPrimaryGridForm &norms = windowOf(View::MaterialNorms, addMaterial(window(View::Materials), Steel));
    enter(norms, u"Хлеб"_s, 0, 2.5);
    EXPECT_EQ(chartOf(norms, 0, {&bread}).series.front().GetData(2), Fixed::fromRaw(25000));
    EXPECT_FALSE(kept->money);

    TPrimaryGridForm &staff = window(View::Staff);
    select(staff, requireRow(project, CostRow::OverheadWages).GetName());
    choose(staff, u"Добавление"_s, naming(u"Охрана"_s));
    enter(staff, u"Охрана"_s, 2, 90);
    EXPECT_EQ(chartOf(staff, 1, {staff.currentRow()}).title, u"Численность"_s);
    staff.press(u"monthly"_s);
    EXPECT_EQ(chartOf(staff, 2, {staff.currentRow()}).series.front().GetData(1), Fixed::whole(30));
    EXPECT_EQ(kept->title, u"Среднемесячная зарплата"_s);
}

TEST_F(EcoCharts, ARowThatAChartShowsCannotBeDeleted)
{
    TProject &project = plan();
    product(project, u"Мука"_s, 1), product(project, u"Хлеб"_s, 1);
    TPrimaryGridForm &form = window(View::Production);
    form.table().toggleMark(cellOf(form, u"Хлеб"_s).row);
    ASSERT_TRUE(form.ViewLink()->ShowGraphic());

    shell.answers = {Answer::Yes};
    for (const QString &name : {u"Хлеб"_s, u"Мука"_s}) {
        select(form, name);
        choose(form, u"Удаление вида"_s);
    }
    EXPECT_TRUE(shell.texts.contains(u"Статья \"Хлеб\" не может быть удалена, так как используется в графиках!"_s));
    EXPECT_EQ(names(form), QStringList{u"Хлеб"_s});
}

} // namespace
