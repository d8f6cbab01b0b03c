#include "ReportView.h"

#include "DopData.h"
#include "FinRows.h"
#include "FormFrames.h"
#include "StandardForms.h"

#include "model/statements/FinLocalInFamily.h"
#include "model/variant/Project.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

enum ReportColumn { ReportedPeriod, SamePeriodYearBefore };

// The rows that follow the form's header hold the captions of its columns.
constexpr int ReportCaptionRows[] = {2, 3};

bool isReportLine(const TVyrItem &item, const Cell &cell)
{
    const auto &row = static_cast<const TFinLocalInpItem &>(item);
    return !row.GetFinItemName(cell.period).isEmpty()
        && !row.GetFinItemFlags(cell.period).hasAny({FinFlag::M, FinFlag::N, FinFlag::H})
        && std::ranges::count(ReportCaptionRows, row.GetIdentNo()) == 0;
}

// За 9 месяцев, and the year below
QString reportPeriodCaption(QDate end)
{
    QString period = PeriodLengthText(end);
    if (const qsizetype beforeYear = period.lastIndexOf(u' '); beforeYear >= 0)
        period[beforeYear] = u'\n';
    return u"За %1 г."_s.arg(period);
}

QStringList exportedReportCaptions(const TProject &project)
{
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

QString TReportForm::GetViewName() const
{
    if (!GetProject().isFact)
        return u"Исходный отчет о прибылях и убытках"_s;
    return period() == 0 ? u"Дополнительный отчет (форма №2)"_s : TFinInputForm::GetViewName();
}

TableSpec TReportForm::describe(const ViewContext &c) const
{
    const QDate end = c.project.periods().GetDate(c.period);
    const bool since2011 = c.project.editionAt(c.period) >= FormEdition::Form2011;
    const auto column = [&](ReportColumn code) {
        return SubColumn{since2011 ? reportPeriodCaption(end.addYears(-code))
                                   : family().inputRow(ReportCaptionRows[code])->GetFinItemName(c.period),
            code};
    };
    TableSpec t = statement();
    t.rows.front().listed = isReportLine;
    t.columns = {column(ReportedPeriod), column(SamePeriodYearBefore)};
    t.exported.landscapeAllowed = false;
    if (!since2011) {
        t.exported.captions += exportedReportCaptions(c.project);
        t.exported.period = u"за %1 г."_s.arg(PeriodLengthText(end));
    }
    if (c.project.isFact)
        t.buttons = {opens(View::ReportAdditions, u"Доп."_s, u"Дополнительные данные"_s),
            opens(View::ReportAddition, u"Дополнение"_s, u"Дополнение к форме №2"_s)};
    else if (startsInsideYear())
        t.buttons = {editsReportDopData()};
    return t;
}

std::vector<Printout> TReportForm::printouts(ExportTarget target) const
{
    return {asStandardForm(TFinInputForm::printouts(target).front(), target, GetProject(), table())};
}
