#include "Project.h"

#include "model/statements/FinLocalInFamily.h"
#include "model/statements/FormEdition.h"

namespace {

template<class Change> void changeStatements(const TProject &project, std::initializer_list<int> numbers, Change change)
{
    for (int number : numbers) {
        if (auto *statement = dynamic_cast<TFinLocalInFamily *>(project.family(number)))
            change(*statement);
    }
}

} // namespace

// The values stay in their periods; where those fall under newer statement forms, the values move into the rows of these.
void TProject::ShiftByMonths(int months)
{
    const TDateManager before = m_periods;
    fromTime = fromTime.addMonths(months);
    toTime = toTime.addMonths(months);
    importDate = importDate.isValid() ? importDate.addMonths(months) : importDate;
    InitPeriods();
    Init();
    secondary = true;
    SetInUse(true);
    for (TFamily *family : m_families) {
        if (auto *dated = dynamic_cast<DatedFamily *>(family))
            dated->ShiftByMonths(months);
        family->Parse();
    }
    const int last = m_periods.lastIndex();
    const auto change = [&](FormEdition::Index edition, int first, std::initializer_list<int> statements, void (TFinLocalInFamily::*adopt)(int, int)) {
        const QDate start = FormEdition::starts()[edition].from;
        const bool reached = isFact ? m_periods.GetMaxDate() >= start && months > 0 : m_periods.GetDate(0) >= start;
        if (entType == 8 || before.GetDate(0) >= start || !reached)
            return;
        const int from = isFact ? std::max(first, m_periods.GetPeriodIndex(start).value_or(0)) : 0;
        const int had = before.GetPeriodIndex(start).value_or(0); // from here on the values stand in the new rows already
        const int to = !isFact ? 0 : had > 0 ? had - 1 : last;
        changeStatements(*this, statements, [&](TFinLocalInFamily &s) { (s.*adopt)(from, to); });
    };
    change(FormEdition::Form2000, 1, {104, 105}, &TFinLocalInFamily::EvaluateStatement);
    change(FormEdition::Form2007, 0, {105}, &TFinLocalInFamily::MergeObsoleteRows);
    change(FormEdition::Form2011, 0, {104, 105}, &TFinLocalInFamily::AdjustStatement);
    EvaluateAll();
    SetInUse(false);
    SetDataChanged(true);
}
