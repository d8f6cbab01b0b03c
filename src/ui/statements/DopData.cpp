#include "DopData.h"

#include "model/names/StatementRows.h"
#include "model/variant/Project.h"
#include "widgets/Dialog.h"

#include <deque>

using namespace Qt::StringLiterals;

namespace {

class TfmDopData final : public Dialog {
public:
    TfmDopData(TProject &project, QWidget *window);
    void store() const;

private:
    using Line = ReportLine::Ident;
    static constexpr int HelpTopic = 70650;

    TVyrItem &rowOf(Line line) const { return requireRow(m_project, key(line)); }
    void ask(const QString &label, Line line, Fixed proposed = {}); // that while the line is empty

    TProject &m_project;
    Fields *const m_fields = addFields();
    std::deque<std::pair<TVyrItem &, Fixed>> m_figures;
};

TfmDopData::TfmDopData(TProject &project, QWidget *window) :
    Dialog(u"Дополнительные данные"_s, window), m_project(project)
{
    using namespace ReportLine;
    const bool paysFarmTax = project.GetOptionE();
    if (paysFarmTax) {
        ask(u"Налоговая база для ЕСХН (нарастающим итогом с начала года)"_s, TaxBase);
        ask(u"Сумма выплаченного единого сельскохозяйственного налога"_s, FarmTaxPaid);
    } else {
        ask(u"Налоговая база для налога на прибыль (нарастающим итогом с начала года)"_s, TaxBase,
            std::max(rowOf(ProfitBeforeTax).GetData(0, 0), Fixed()));
    }
    ask(u"Амортизационные отчисления (нарастающим итогом с начала года)"_s, Depreciation);
    m_fields->shown(u"Единица измерения"_s, project.GetMoneyUnitCaption());
    setHelp(HelpTopic);
}

void TfmDopData::ask(const QString &label, Line line, Fixed proposed)
{
    const Fixed present = rowOf(line).GetData(0, 0);
    Fixed &figure = m_figures.emplace_back(rowOf(line), present == Fixed() ? proposed : present).second;
    m_fields->number(label, figure)->setScale(m_project.scaleValue);
}

void TfmDopData::store() const
{
    for (const auto &[row, figure] : m_figures)
        row.SetData(0, 0, figure);
}

} // namespace

void EditReportDopData(TProject &project, QWidget *window)
{
    TfmDopData dialog(project, window);
    if (dialog.run())
        project.command([&] { dialog.store(); });
}
