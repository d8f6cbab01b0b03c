#include "BalancePlanView.h"

#include "model/names/ForecastRows.h"
#include "model/statements/FinLocalItems.h"
#include "model/variant/Project.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

const TFinLocalBaseItem &forecastLine(const TVyrItem &row) { return static_cast<const TFinLocalBaseItem &>(row); }

bool isForecastListed(const TVyrItem &row, const Cell &cell)
{
    const EcoSet flags = forecastLine(row).GetFinItemFlags(cell.period);
    return !flags.hasAny({FinFlag::M, FinFlag::N}) && (row.variant()->GetIsFact() || !flags.has(FinFlag::H));
}

int forecastLevel(const TFinLocalBaseItem &row, int period)
{
    const int level = row.GetRowLevel(period) - 1;
    const bool isDetail = row.GetIdentNo() % 10 == 5;
    return level > 0 && isDetail ? level + 2 : level;
}

RowLook forecastLook(const TVyrItem &item, const Cell &cell)
{
    const TFinLocalBaseItem &row = forecastLine(item);
    const int level = forecastLevel(row, cell.period);
    const bool isPartOfEquity = row.id() == ForecastRow::Capital.id() || row.id() == ForecastRow::EarlierProfit.id()
        || row.id() == ForecastRow::PlannedProfit.id();
    RowLook look{.name = row.GetFinItemName(cell.period),
        .level = std::max(level, 0),
        .bold = level == 0 && !row.hasFlag(cell.period, FinFlag::H)};
    if (cell.code != Cell::Name && row.GetData(std::min(cell.period, row.lastPeriod()), cell.code) < Fixed())
        look.ink = CellLook::Ink::Fault;
    else if (row.hasFlag(cell.period, FinFlag::Subtotal) && !isPartOfEquity)
        look.ink = CellLook::Ink::Result;
    else if (level == 0)
        look.ink = CellLook::Ink::Heading;
    return look;
}

// Alt+1 to Alt+8 lead to these totals; the first five have buttons too.
constexpr struct {
    RowKey total;
    const char16_t *text = nullptr, *hint = nullptr;
} forecastSections[] = {{ForecastRow::NonCurrentAssets, u"I", u"Переход к I разделу"},
    {ForecastRow::CurrentAssets, u"II", u"Переход ко II разделу"},
    {ForecastRow::Equity, u"III", u"Переход к III разделу"},
    {ForecastRow::LongTermLiabilities, u"IV", u"Переход к IV разделу"},
    {ForecastRow::ShortTermLiabilities, u"V", u"Переход к V разделу"}, {ForecastRow::ShortTermLiabilities},
    {ForecastRow::Assets}, {ForecastRow::Liabilities}};

} // namespace

void TBalancePlanForm::FormCreate()
{
    requireFamily(Family::BalanceOutput);
    TPrimaryGridForm::FormCreate();
}

TableSpec TBalancePlanForm::describe(const ViewContext &c) const
{
    TableSpec t{.family = Family::BalanceOutput,
        .periods = Periods::LookUp,
        .titles = Titles::OnDate,
        .rows = {{.listed = isForecastListed}},
        .columns = {{.editable = never}},
        .look = forecastLook,
        .features = Feature::Charts};
    t.chart.complete = [unit = c.project.GetLookUpScaledCurrencyName()](TGraphicReflexList &chart) {
        chart.axisCaption = unit.toLower();
        chart.onDates = true;
    };

    // The opening balance is a column only among periods of the variant's own length.
    const bool hasOpening = c.project.GetLookUpRatio() == 1;
    if (!c.project.IsUnion()) {
        ViewButton opening =
            toggle(u"opening"_s, u"И"_s, u"Отобразить/скрыть колонку с исходным балансом"_s, c.pressed);
        opening.pressed = hasOpening && *opening.pressed;
        if (*opening.pressed)
            t.term = PeriodRange{std::max(c.project.GetLookUpFromIndex() - 1, 0), c.project.GetLookUpToIndex()};
        opening.enabled = [hasOpening](const TPrimaryGridForm &) { return hasOpening; };
        t.buttons << opening << gap();
    }
    for (int key = Qt::Key_1; const auto &[total, text, hint] : forecastSections) {
        if (text)
            t.buttons << goesTo(total, QString::fromUtf16(text), QString::fromUtf16(hint));
        ViewButton byKey = goesTo(total, {}, {});
        byKey.keys = Qt::ALT | Qt::Key(key++);
        t.menu << byKey;
    }
    return t;
}
