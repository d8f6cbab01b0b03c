#include "FinInputDopView.h"

#include "FinRows.h"

#include "base/Shell.h"
#include "model/cashflow/FactInputFlowFamily.h"
#include "model/economy/EcoCode.h"
#include "model/names/CostRows.h"
#include "model/names/StatementRows.h"
#include "model/statements/FinReportFamilies.h"
#include "model/statements/Statements.h"
#include "model/variant/Project.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

namespace DopLine {
enum Ident : int {
    Dividends = 9460,
    ToReserves = 9470,
    LastYearsProfit = 9480,
    CashReceived = 9700,
    CashFromOperations = 9800,
    HeadCount = 9900,
};
constexpr int ofReport[] = {Dividends, ToReserves, LastYearsProfit, CashReceived, CashFromOperations, HeadCount};
// Leased assets, guarantees and overdue debts
constexpr int ofBalance[] = {9100, 9600, 9650, 9200, 9300, 9350, 9360, 9370, 9380, 9390, 9340};
}

TFinReportAddInputFamily &reportAddition(const TProject &project)
{
    return static_cast<TFinReportAddInputFamily &>(*project.family(Family::ReportAddition));
}

VariantCommand onRows(const std::vector<TVyrItem *> &rows, const RowCommand &command)
{
    return [=](TProject &variant) {
        for (const TVyrItem *row : rows)
            onRow(*row, command)(variant);
    };
}

// Only rows that are entered in this period: most figures from before the variant are only shown.
void copyToNextPeriod(TPrimaryGridForm &form)
{
    const TableModel &table = form.table();
    std::vector<TVyrItem *> rows = table.items();
    std::erase_if(
        rows, [&](const TVyrItem *row) { return !table.canEdit({form.current().column, *table.indexOf(*row)}); });
    fillPeriods(form, onRows(rows, [cell = table.cellAt(form.current())](TVyrItem &row) {
        row.CopyPeriodData(cell.code, cell.period, std::min(cell.period + 1, row.lastPeriod()));
    }));
}

// The period that ends the year before that of `period`, if the variant has it.
std::optional<int> endOfYearBefore(const TDateManager &dates, int period)
{
    const std::optional<int> end = dates.IndexOf(QDate(dates.GetDate(period).addDays(-1).year(), 1, 1));
    return end > 0 ? end : std::nullopt;
}

} // namespace

TableSpec TFinInputDopForm::additionalData(std::span<const int> idents) const
{
    TableSpec t = listOfFigures();
    t.rows.clear();
    for (int ident : idents)
        t.rows.push_back({.from = family().inputRow(ident), .take = Take::Row});
    t.entry.offersPeriod = false;
    t.menu = dataCommands();
    t.menu.front().keys = {}; // as in all statements
    std::ranges::find(t.menu, copiesPeriod().text, &ViewButton::text)->run = copyToNextPeriod;
    return t;
}

VariantCommand TFinInputDopForm::copiesColumn(Cell source, Cell target) const
{
    return onRows(table().items(),
        [=](TVyrItem &row) { row.SetData(target.period, target.code, row.GetData(source.period, source.code)); });
}

TableSpec TBalanceDopForm::describe(const ViewContext &) const
{
    TableSpec t = additionalData(DopLine::ofBalance);
    t.menu << copiesToPeriod();
    return t;
}

TableSpec TReportDopForm::describe(const ViewContext &c) const
{
    TFinReportAddInputFamily &addition = reportAddition(c.project);
    TableSpec t = additionalData(DopLine::ofReport);
    t.columns.front().editable = [](const TVyrItem &, const Cell &cell) { return cell.period > 0; };
    t.rows.push_back({.from = addition.inputRow(TFinReportAddInputFamily::Depreciation),
        .take = Take::Row,
        .editable = finEnteredByHand});

    ViewButton imports = command(u"Импорт"_s, &TReportDopForm::importFigures, isWritable),
               depreciates = command(u"Амортизация"_s, &TReportDopForm::switchAutoDepreciation, isWritable);
    imports.hint = u"Импорт данных"_s;
    depreciates.hint = u"Автоматическая загрузка амортизации из экономического анализа"_s;
    depreciates.pressed = addition.autoDepreciation();
    t.buttons = {imports, depreciates};
    return t;
}

void TReportDopForm::switchAutoDepreciation()
{
    if (replaceFigures([](TProject &facts) {
            TFinReportAddInputFamily &addition = reportAddition(facts);
            addition.setAutoDepreciation(!addition.autoDepreciation());
        }))
        describeAnew();
}

bool TReportDopForm::replaceFigures(const VariantCommand &command)
{
    std::vector<const TVyrItem *> rows;
    std::ranges::transform(table().spec().rows, std::back_inserter(rows), &RowRule::from);
    return runUnlessRefused(shell(), GetProject(), command, rows, u"Ранее введенные данные будут заменены."_s);
}

// What the variant doesn't know stays as it was typed.
void TReportDopForm::importFigures()
{
    replaceFigures([number = family().GetFamilyNo(), shown = periodChoice()](TProject &facts) {
        auto &figures = static_cast<TFinLocalInFamily &>(*facts.family(number));
        const auto *flows = static_cast<const TFactInputFlowFamily *>(facts.family(Family::CashFlow));
        const TVyrItem *profit = facts.findRow(key(ReportLine::NetProfit)), *staff = facts.findRow(CostRow::Wages);
        for (int period : shown) {
            const auto set = [&](int ident, Fixed value) { figures.inputRow(ident)->SetData(period, 0, value); };
            if (const std::optional<int> yearEnd = endOfYearBefore(facts.periods(), period);
                yearEnd && profit && hasEntries(*profit->GetFamily(), *yearEnd))
                set(DopLine::LastYearsProfit, profit->GetData(*yearEnd, 0));
            if (flows && flows->isReported(period, FlowCode::Reported)) {
                const auto received = [&](int ident) {
                    return flows->dataRow(ident)->sinceYearStart(period, FlowCode::Reported);
                };
                set(DopLine::CashReceived, received(FlowLine::Inflows));
                set(DopLine::CashFromOperations, received(FlowLine::OperatingInflows));
            }
            if (const Fixed headCount = staff ? staff->GetData(period, EcoCode::Quantity) : Fixed();
                headCount != Fixed())
                set(DopLine::HeadCount, headCount);
        }
    });
}
