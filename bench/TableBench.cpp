#include "model/families/TreeFamily.h"
#include "model/rows/DescItem.h"
#include "model/variant/Project.h"
#include "ui/views/TableModel.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int Months = 120;

// A sales plan: sum, quantity and price of each product in every month, in groups of five.
class Sales {
public:
    Sales(int rows, int months)
    {
        project->isFact = false;
        project->timeType = PeriodKind::Month;
        project->fromTime = QDate(2012, 2, 1);
        project->toTime = project->fromTime.addMonths(months - 1);
        project->InitPeriods();
        fill(project->add(makeOwned<Products>()), rows);
        TableSpec spec{.family = 1,
            .nameCaption = QStringLiteral("Виды продукции"),
            .rows = {{}},
            .columns = {
                {QStringLiteral("Стоимость"), 0}, {QStringLiteral("Количество"), 1}, {QStringLiteral("Цена"), 2}}};
        spec.foot = {{.from = static_cast<TVyrItem *>(project->family(1)->FindItem({0, 1})),
            .take = Take::Row,
            .caption = QStringLiteral("Всего")}};
        spec.features = Feature::Outline | Feature::Charts;
        table.show(*project, std::move(spec), 1);
    }

    Owned<TProject> project = makeOwned<TProject>();
    TableModel table{22};

private:
    struct Products final : TFamily {
        Products() : TFamily(1, 1) { }
        const char *className() const override { return "TSales"; }
        void Parse() override { }
        void Evaluate(int, int) override { }
    };

    static void fill(TFamily &family, int rows)
    {
        static constexpr ValueColumn columns[] = {{.code = 0, .column = 0},
            {.code = 1, .column = 1, .kind = Kind::Quantity}, {.code = 2, .column = 2, .kind = Kind::Price}};
        static constexpr RowClass product{"TSale", makeRow<TDescItem>, columns};
        static const char16_t *const names[] = {u"Лист горячекатаный", u"Лист холоднокатаный",
            u"Труба стальная электросварная", u"Арматура", u"Уголок равнополочный"};
        TVyrItem *group = nullptr;
        for (int i = 0; i < rows; ++i) {
            TVyrItem &row = family.add(makeRow<TDescItem>(product));
            row.setId({std::int16_t(i / 30000), std::int16_t(i % 30000 + 1)});
            row.SetName(QString::fromUtf16(names[i % 5]) + QStringLiteral(" %1 мм").arg(i));
            if (i % 6 == 0) {
                group = &row;
                row.SetMark(22, true);
                continue;
            }
            row.SetParent(group);
            for (int period = 1; period <= row.lastPeriod(); ++period) {
                row.store(period, 1, Fixed::whole(120 + i * 7 % 90 + period * 3));
                row.store(period, 2, Fixed::whole(4100 + i * 137 % 900));
                row.store(period, 0, row.value(period, 1) * row.value(period, 2));
            }
        }
    }
};

// What a window of 50 rows and 12 columns asks for each time it is painted.
void Look(benchmark::State &state)
{
    const Sales sales(int(state.range(0)), Months);
    const int first = sales.table.rowCount() / 2;
    for (auto _ : state) {
        for (int row = first; row < first + 50; ++row) {
            for (int column = 0; column < 12; ++column)
                benchmark::DoNotOptimize(sales.table.look({column, row}));
        }
    }
}

void List(benchmark::State &state)
{
    Sales sales(int(state.range(0)), Months);
    for (auto _ : state)
        sales.table.list();
}

// A column from a spreadsheet.
void Paste(benchmark::State &state)
{
    Sales sales(int(state.range(0)), Months);
    std::vector<CellText> texts;
    for (int row = 1; row < sales.table.rowCount(); ++row)
        texts.push_back({{1, row}});
    int value = 0;
    for (auto _ : state) {
        ++value;
        for (CellText &cell : texts)
            cell.text = QString::number(value);
        sales.table.store(texts);
    }
}

} // namespace

BENCHMARK(Look)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(List)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(Paste)->Arg(100)->Arg(10000)->Unit(benchmark::kMicrosecond);
