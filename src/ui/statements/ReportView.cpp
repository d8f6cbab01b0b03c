#include "ReportView.h"

#include "DopData.h"
#include "FinRows.h"
#include "FormFrames.h"
#include "StandardForms.h"

#include "model/statements/FinLocalInFamily.h"
#include "model/statements/ReportLayout.h"
#include "model/statements/ReportYears.h"
#include "model/variant/Project.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

enum ReportColumn { ReportedPeriod, SamePeriodYearBefore };

const TFinLocalInpItem &reportLine(const TVyrItem &row) { return static_cast<const TFinLocalInpItem &>(row); }

RowBool isAmong(std::vector<const TFinLocalInpItem *> lines)
{
    return [lines = std::move(lines)](const TVyrItem &item, const Cell &cell) {
        const TFinLocalInpItem &row = reportLine(item);
        return row.isUserRow() ? !row.GetFinItemName(cell.period).isEmpty() : std::ranges::count(lines, &row) > 0;
    };
}

HeldValue pairedValue(const TVyrItem &row, const Cell &cell)
{
    const bool isPaired = reportLine(row).hasFlag(cell.period, FinFlag::Paired);
    return {isPaired ? pairedRow(reportLine(row)) : nullptr, {cell.period, ReportedPeriod}};
}

// The last column shows, and takes, the amount of another row.
void showPairedRows(TableSpec &table)
{
    SubColumn &column = table.columns.back();
    column.values = HeldBy(pairedValue);
    column.editable = [](const TVyrItem &row, const Cell &cell) {
        const HeldValue other = pairedValue(row, cell);
        return other.row && storable(*other.row, other.cell);
    };
    table.look = [](const TVyrItem &row, const Cell &cell) {
        const HeldValue other = cell.code == SamePeriodYearBefore ? pairedValue(row, cell) : HeldValue();
        return other.row ? finLook(*other.row, other.cell) : finLook(row, cell);
    };
}

// За 9 месяцев, and the year below
QString FormatReportPeriodText(QDate end)
{
    QString period = PeriodLengthText(end);
    if (const qsizetype beforeYear = period.lastIndexOf(u' '); beforeYear >= 0)
        period[beforeYear] = u'\n';
    return u"За %1 г."_s.arg(period);
}

// The official forms, those of 2000 and later, always have both columns.
std::vector<SubColumn> reportColumns(const ReportLayout &layout, int edition, QDate end)
{
    const auto column = [&](ReportColumn code) {
        const bool isDated = edition >= FormEdition::Form2011;
        return SubColumn{isDated ? FormatReportPeriodText(end.addYears(-code)) : layout.captions.value(code), code};
    };
    if (edition < FormEdition::Form2000 && layout.captions.size() < 2)
        return {column(ReportedPeriod)};
    return {column(ReportedPeriod), column(SamePeriodYearBefore)};
}

QStringList exportedReportCaptions(const TProject &project, std::size_t columns)
{
    if (columns == 1)
        return {u"За отчетный период"_s};
    if (project.editionAt(0) < FormEdition::Form1996)
        return {u"Прибыль (доходы)"_s, u"Убытки (расходы)"_s};
    return {u"За отчетный период"_s, u"За аналогичный период"_s};
}

ViewButton editsReportDopData()
{
    return {.text = u"Доп."_s,
        .hint = u"Дополнительные данные"_s,
        .run = [](TPrimaryGridForm &form) { EditReportDopData(form.GetProject(), &form); },
        .enabled = isWritable};
}

} // namespace

QString TReportForm::baseName() const
{
    if (!GetProject().isFact)
        return u"Исходный отчет о прибылях и убытках"_s;
    return period() == 0 ? u"Дополнительный отчет (форма №2)"_s : TFinInputForm::baseName();
}

TableSpec TReportForm::describe(const ViewContext &c) const
{
    const QDate end = c.project.periods().GetDate(c.period);
    const bool since2011 = c.project.editionAt(c.period) >= FormEdition::Form2011;
    const ReportLayout layout = reportLayout(family(), c.period, m_tab);
    TableSpec t = statement();
    t.rows.front().listed = isAmong(layout.lines);
    t.columns = reportColumns(layout, c.project.editionAt(c.period), end);
    if (layout.isPaired && t.columns.size() > 1)
        showPairedRows(t);
    t.exported.landscapeAllowed = false;
    if (!since2011) {
        t.exported.captions += exportedReportCaptions(c.project, t.columns.size());
        t.exported.period = u"за %1 г."_s.arg(PeriodLengthText(end));
    }
    if (c.project.isFact)
        t.buttons = {opensAtPeriod(View::ReportAdditions, u"Доп."_s, u"Дополнительные данные"_s),
            opensAtPeriod(View::ReportAddition, u"Дополнение"_s, u"Дополнение к форме №2"_s)};
    else if (firstReport(c.project) == 0)
        t.buttons = {editsReportDopData()};
    if (layout.tabs.size() > 1)
        addTabs(t, layout.tabs);
    return t;
}

// They come and go with the form of the period, so they are buttons instead of pages.
void TReportForm::addTabs(TableSpec &table, const QStringList &tabs) const
{
    const int chosen = m_tab < tabs.size() ? m_tab : 0;
    table.exported.titleSuffix = u" - "_s + tabs[chosen];
    table.buttons << gap();
    for (int tab = 0; tab < tabs.size(); ++tab) {
        const auto choose = [tab](TPrimaryGridForm &form) { static_cast<TReportForm &>(form).TabSetChange(tab); };
        table.buttons << ViewButton{.text = tabs[tab], .hint = tabs[tab], .run = choose, .pressed = tab == chosen};
    }
}

void TReportForm::TabSetChange(int tab)
{
    m_tab = tab;
    describeAnew();
    goToFirstEntry();
}

std::vector<Printout> TReportForm::printouts(ExportTarget target) const
{
    return {asStandardForm(TFinInputForm::printouts(target).front(), target, GetProject(), table())};
}
