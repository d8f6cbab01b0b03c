#include "FlowExport.h"

#include "base/periods/PeriodCaption.h"
#include "model/cashflow/FactInputFlowFamily.h"
#include "model/rows/ItemSums.h"
#include "model/variant/Project.h"
#include "ui/export/ExportSettings.h"
#include "ui/statements/FormFrames.h"
#include "ui/views/TableModel.h"

using namespace Qt::StringLiterals;

namespace {

// 9 месяцев 2005, 3-й квартал 2005, сентябрь 2005
QString GetPeriodText(const TFactInputFlowFamily &report, int period)
{
    const TDateManager &dates = report.variant()->periods();
    if (report.GetCumulative() || period == 0 || dates.kind() == PeriodKind::Year)
        return PeriodLengthText(dates.GetDate(period));
    const QDate first = dates.GetDate(period - 1);
    const QString part = dates.kind() == PeriodKind::Quarter
        ? u"%1-й квартал"_s.arg((first.month() - 1) / 3 + 1)
        : QString::fromUtf16(MonthNames[std::size_t(first.month() - 1)]);
    return u"%1 %2"_s.arg(part).arg(first.year());
}

// Where the window shows "X", the form needs the balance from which its flows count, or it would not add up.
void printOpeningOfYear(PrintTable &table, const TProject &project, const TableModel &window)
{
    const auto &report = static_cast<const TFactInputFlowFamily &>(*project.family(Family::CashFlow));
    const int period = window.periodAt(0);
    const TCustomFactFlowItem *opening = report.lineAt(period, FlowLine::Opening);
    const std::optional<int> place = opening ? window.indexOf(*opening) : std::nullopt;
    if (!place)
        return;
    for (int column : FlowCode::columns) {
        PrintCell &cell =
            table.rows[std::size_t(*place - window.fixedRows())].cells[table.fixed.size() + std::size_t(column)];
        cell = {.value = GetScaledData(*opening, report.openingPeriod(period), column),
            .kind = Kind::Money,
            .sign = TDataPrecision::SignStyle::NegativeInBrackets,
            .rgb = cell.rgb};
    }
}

QString onOneLine(const QString &caption) { return caption.simplified().replace(u" г."_s, u"\u00a0г."_s); }

void centreFlowHeadings(PrintTable &table)
{
    for (PrintRow &row : table.rows) {
        row.centred = row.bold && !row.cells.back().value && row.cells[1].text.isEmpty();
        if (row.centred)
            row.cells.front().text.replace(u" от "_s, u" от\n"_s);
    }
}

} // namespace

ExportSpec flowExportSpec(const TFactInputFlowFamily &report, int period, const QStringList &captions)
{
    const bool since2011 = report.GetFormEdition(period) >= FlowEdition::Form2011;
    return {.title = u"Отчёт о движении денежных средств\nза %1 г."_s.arg(GetPeriodText(report, period)),
        .sheetName = u"Отчет_(форма_4)"_s,
        .period = QString(),
        .captions = {u"Наименование"_s, u"Код"_s, onOneLine(captions[0]),
            since2011 ? onOneLine(captions[1]) : u"За аналогичный период предыдущего года"_s},
        .widths = {94, 18, 31, 31},
        .landscapeAllowed = false,
        .allColumns = true};
}

Printout asFlowForm(Printout printout, ExportTarget target, const TProject &project, const TableModel &window)
{
    constexpr int FormNumber = 4;
    const int period = window.periodAt(0);
    printOpeningOfYear(printout.tables.front(), project, window);
    std::erase_if(printout.fields, [](const PrintField &field) { return field.label == AnalysisPeriod; });
    if (target != ExportTarget::Document)
        return printout;
    const bool since2011 = project.editionAt(period) >= FormEdition::Form2011;
    const FormEdition::Index edition = since2011 ? FormEdition::Form2011 : FormEdition::Form2004;
    printout.form = formFrame(project, edition, FormNumber, project.periods().GetDate(period));
    PrintTable &table = printout.tables.front();
    table.fixed[0].caption = u"Наименование показателя"_s;
    if (since2011) {
        table.indent = 0.4;
        centreFlowHeadings(table);
    } else {
        printout.form->lines.push_back(addressLine(project, edition));
        table.fixed[1].caption = u"Код строки"_s;
        table.numbered = true;
    }
    roundAmounts(printout);
    for (PrintRow &row : table.rows) {
        for (PrintCell &cell : row.cells)
            cell.zero = TDataPrecision::Zero::Shown;
    }
    return printout;
}
