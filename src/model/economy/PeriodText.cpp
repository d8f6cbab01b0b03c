#include "PeriodText.h"

#include "CalendarPoints.h"

#include "base/periods/PeriodCaption.h"
#include "model/objects/VyrObject.h"

#include <QStringList>

namespace {

constexpr std::array MonthNamesPrepositional = {u"январе", u"феврале", u"марте", u"апреле", u"мае", u"июне", u"июле",
    u"августе", u"сентябре", u"октябре", u"ноябре", u"декабре"};

enum class YearShown { No, Yes };

QString namePeriod(const TDateManager &calendar, int period, MonthCase form, YearShown shown)
{
    const QDate start = calendar.GetDate(period - 1);
    const QString year = shown == YearShown::Yes ? QStringLiteral("%1 г.").arg(start.year()) : QString();
    const auto &months = form == MonthCase::Nominative ? MonthNames
        : form == MonthCase::Genitive                  ? MonthNamesGenitive
                                                       : MonthNamesPrepositional;
    const QString month = QString::fromUtf16(months[std::size_t(start.month() - 1)]);
    switch (calendar.kind()) {
    case PeriodKind::Year: return shown == YearShown::Yes ? year : QStringLiteral("%1 ").arg(start.year());
    case PeriodKind::Quarter: return QStringLiteral("%1 кв. %2").arg((start.month() + 2) / 3).arg(year);
    case PeriodKind::Month: return shown == YearShown::Yes ? month + u' ' + year : month;
    default: return {};
    }
}

} // namespace

QString PeriodText(const TDateManager &calendar, int period, MonthCase form)
{
    return namePeriod(calendar, period, form, YearShown::Yes);
}

QString PeriodText(const TVyrObject &rowOrFamily, int period, MonthCase form)
{
    return PeriodText(rowOrFamily.variant()->periods(), period, form);
}

// Three or more periods in a row are named by the first and the last. A year is written once, behind its last period.
QString TPeriodList::DoErrorDateText(const TDateManager &calendar, MonthCase form) const
{
    const auto name = [&](int period, bool withYear) {
        return namePeriod(calendar, period, form, withYear ? YearShown::Yes : YearShown::No);
    };
    const auto differInYear = [&](int a, int b) { return yearOfPeriod(calendar, a) != yearOfPeriod(calendar, b); };
    QStringList runs;
    for (auto run = m_periods.begin(); run != m_periods.end();) {
        auto next = run + 1;
        while (next != m_periods.end() && *next == next[-1] + 1)
            ++next;
        const int begin = *run, end = next[-1];
        const bool endsYear = next == m_periods.end() || differInYear(end, *next),
                   spansYears = differInYear(begin, end);
        if (end - begin >= 2)
            runs << name(begin, spansYears) + QStringLiteral(" - ") + name(end, spansYears || endsYear);
        else if (end > begin)
            runs << name(begin, spansYears) << name(end, endsYear);
        else
            runs << name(end, endsYear);
        run = next;
    }
    return runs.join(QStringLiteral(", "));
}
