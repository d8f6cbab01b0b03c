#include "StocksView.h"

#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

EViewNotice noYearEnds()
{
    return EViewNotice(
        u"Ввод сведений об акциях производится на конец года,\nно этот вариант анализа не содержит таких данных."_s);
}

void copyToLaterYears(TPrimaryGridForm &form)
{
    const auto copy = [from = form.period(), year = form.periodStep()](TVyrItem &row) {
        for (int period = from; period <= row.lastPeriod(); period += year)
            row.SetData(period, 0, row.GetData(from, 0));
    };
    if (confirmsRowCopy(form, copy))
        form.GetProject().command([&] { copy(*form.currentRow()); });
}

} // namespace

void TStocksForm::FormCreate()
{
    if (isObsolete())
        throw noYearEnds();
    TFinInputForm::FormCreate();
}

// When the variant has lost its ends of years, the window closes by itself and says why.
void TStocksForm::closeEvent(QCloseEvent *event)
{
    if (isObsolete())
        noYearEnds().show(shell());
    TFinInputForm::closeEvent(event);
}

PeriodRange TStocksForm::periodChoice() const
{
    const TDateManager &dates = GetProject().periods();
    PeriodRange yearEnds{1, dates.lastIndex()};
    while (yearEnds.from <= yearEnds.to && dates.GetDate(yearEnds.from).month() != 1)
        ++yearEnds.from;
    if (yearEnds.from > yearEnds.to)
        return {1, 0};
    yearEnds.to -= (yearEnds.to - yearEnds.from) % periodStep();
    return yearEnds;
}

int TStocksForm::periodStep() const { return 12 / monthsPerPeriod(GetProject().periods().kind()); }

bool TStocksForm::isObsolete() const { return periodChoice().to == 0; }

TableSpec TStocksForm::describe(const ViewContext &c) const
{
    TableSpec t = listOfFigures();
    t.entry.offersPeriod = false;
    std::ranges::find(t.menu, copiesRow().text, &ViewButton::text)->run = copyToLaterYears;
    t.exported.period = u"за %1 г."_s.arg(c.project.periods().GetDate(c.period).year() - 1);
    return t;
}
