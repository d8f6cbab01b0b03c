#include "FlowExport.h"

#include "base/periods/PeriodCaption.h"
#include "model/cashflow/FactInputFlowFamily.h"
#include "model/variant/Project.h"
#include "ui/export/ExportSettings.h"
#include "ui/statements/FormFrames.h"

using namespace Qt::StringLiterals;

namespace {

// 9 месяцев 2005, 3-й квартал 2005, сентябрь 2005
QString flowPeriodText(const TFactInputFlowFamily &report, int period)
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
    return {.title = u"Отчёт о движении денежных средств\nза %1 г."_s.arg(flowPeriodText(report, period)),
        .sheetName = u"Отчет_(форма_4)"_s,
        .period = QString(),
        .captions = {u"Наименование"_s, u"Код"_s, captions[0].simplified(),
            since2011 ? captions[1].simplified() : u"За аналогичный период предыдущего года"_s},
        .widths = {94, 18, 31, 31},
        .landscapeAllowed = false,
        .allColumns = true};
}

Printout asFlowForm(Printout printout, ExportTarget target, const TProject &project, int period)
{
    constexpr int FormNumber = 4;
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
    return printout;
}
