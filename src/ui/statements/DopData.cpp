#include "DopData.h"

#include "model/names/StatementRows.h"
#include "model/objects/ItemSums.h"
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

    struct Figure {
        TVyrItem &row;
        Fixed shown; // in the variant's money unit
    };
    TVyrItem &rowOf(Line line) const { return requireRow(m_project, key(line)); }
    Fixed &figure(Line line);

    TProject &m_project;
    std::deque<Figure> m_figures;
};

TfmDopData::TfmDopData(TProject &project, QWidget *window) :
    Dialog(u"Дополнительные данные"_s, window), m_project(project)
{
    using namespace ReportLine;
    const bool paysFarmTax = project.GetOptionE();
    Fixed &base = figure(TaxBase);
    if (base == Fixed() && !paysFarmTax)
        base = std::max(GetScaledData(rowOf(ProfitBeforeTax), 0, 0), Fixed());

    Fields *f = addFields();
    f->number(paysFarmTax ? u"Налоговая база для ЕСХН (нарастающим итогом с начала года)"_s
                          : u"Налоговая база для налога на прибыль (нарастающим итогом с начала года)"_s,
        base);
    if (paysFarmTax)
        f->number(u"Сумма выплаченного единого сельскохозяйственного налога"_s, figure(FarmTaxPaid));
    f->number(u"Амортизационные отчисления (нарастающим итогом с начала года)"_s, figure(Depreciation));
    f->shown(u"Единица измерения"_s, project.GetMoneyUnitCaption());
    setHelp(HelpTopic);
}

Fixed &TfmDopData::figure(Line line)
{
    m_figures.push_back({rowOf(line), GetScaledData(rowOf(line), 0, 0)});
    return m_figures.back().shown;
}

void TfmDopData::store() const
{
    for (const auto &[row, shown] : m_figures) {
        if (shown != GetScaledData(row, 0, 0)) // else it keeps the decimals that the unit hides
            row.SetData(0, 0, shown.times(m_project.GetScaleValue()));
    }
}

} // namespace

bool EditReportDopData(TProject &project, QWidget *window)
{
    if (project.periods().kind() == PeriodKind::Year)
        return false;
    TfmDopData dialog(project, window);
    if (!dialog.run())
        return false;
    project.command([&] { dialog.store(); });
    return true;
}
