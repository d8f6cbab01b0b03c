#include "Project.h"

#include "model/objects/DatedFamily.h"
#include "model/statements/FinLocalInFamily.h"
#include "model/statements/FormEdition.h"

namespace {

// Statements that got other rows with an edition of the forms, and what moves their values there.
constexpr struct {
    FormEdition::Index edition;
    int statement, firstPeriod;
    void (TFinLocalInFamily::*adopt)(int from, int to);
} changes[] = {
    {FormEdition::Form2000, Family::Balance, 1, &TFinLocalInFamily::EvaluateStatement},
    {FormEdition::Form2000, Family::Report, 1, &TFinLocalInFamily::EvaluateStatement},
    {FormEdition::Form2007, Family::Report, 0, &TFinLocalInFamily::MergeObsoleteRows},
    {FormEdition::Form2011, Family::Balance, 0, &TFinLocalInFamily::AdjustStatement},
    {FormEdition::Form2011, Family::Report, 0, &TFinLocalInFamily::AdjustStatement},
};

// The periods that have come to the other side of that day. A plan has only its opening balance.
PeriodRange crossed(QDate start, const TDateManager &before, const TDateManager &now, bool isFact)
{
    PeriodRange periods = {0, -1};
    for (int period = isFact ? std::min(before.lastIndex(), now.lastIndex()) : 0; period >= 0; --period) {
        if ((before.GetDate(period) < start) != (now.GetDate(period) < start))
            periods = {period, std::max(period, periods.to)};
    }
    return periods;
}

} // namespace

void TProject::ShiftByMonths(int months)
{
    const TDateManager before = m_periods;
    for (QDate *date : {&fromTime, &toTime, &importDate})
        *date = date->addMonths(months);
    InitPeriods();
    Init();
    secondary = true;
    bulk([&] {
        for (TFamily *family : m_families) {
            if (auto *dated = dynamic_cast<DatedFamily *>(family))
                dated->ShiftByMonths(months);
            family->Parse();
        }
        for (const auto &change : changes) {
            auto *const statement = dynamic_cast<TFinLocalInFamily *>(family(change.statement));
            const PeriodRange periods = crossed(FormEdition::starts()[change.edition].from, before, m_periods, isFact);
            if (statement && periods.from <= periods.to)
                (statement->*change.adopt)(std::max(periods.from, isFact ? change.firstPeriod : 0), periods.to);
        }
    });
    SetDataChanged(true);
}
