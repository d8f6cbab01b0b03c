#include "PeriodTitles.h"

#include "model/objects/VariantContext.h"

using namespace Qt::StringLiterals;

namespace {

PeriodKind kindOf(PeriodKind own, int periods)
{
    const int months = monthsPerPeriod(own) * periods;
    return months >= 12 ? PeriodKind::Year : months >= 3 ? PeriodKind::Quarter : own;
}

// Of a shown period that the variant holds in part; nothing for a whole one.
QString partTitle(const TDateManager &dates, int periods, QDate end, Prefix prefix, Language language)
{
    const std::optional<int> index = dates.IndexOfDate(end);
    if (!index)
        return {};
    const QDate last = std::min(end, dates.GetMaxDate());
    const int first = std::max(*index - periods + 1, 1);
    return end > last || *index < periods ? PeriodRangeCaption(dates.kind(), prefix, dates.GetDate(first), last, language) : QString();
}

} // namespace

QString sinceYearBegan(PeriodKind kind, QDate end, Prefix prefix, Language language)
{
    const bool russian = language == Language::Russian;
    const QString period = PeriodCaption(kind, end, language), before = prefix == Prefix::None ? QString() : russian ? u"за "_s : u"over "_s;
    const bool first = end.addMonths(-monthsPerPeriod(kind)).month() == 1;
    if (first || kind == PeriodKind::Year)
        return before + (before.isEmpty() ? period : period.toLower());
    const QString start = kind == PeriodKind::Quarter ? u"1-"_s : russian ? u"Январь-"_s : u"January-"_s;
    return before + (before.isEmpty() ? start : start.toLower()) + (russian ? period.toLower() : period);
}

QString periodTitle(const VariantContext &variant, Titles titles, int periods, QDate end, Language language)
{
    const TDateManager &dates = variant.periods();
    const Prefix prefix = variant.GetIsFact() ? Prefix::For : Prefix::None;
    PeriodKind kind = kindOf(dates.kind(), periods);
    if (titles == Titles::OnDate)
        return OnDateCaption(std::min(end, dates.GetMaxDate()), language);
    if (titles == Titles::Cumulative)
        return end > dates.GetMaxDate() ? sinceYearBegan(dates.kind(), dates.GetMaxDate(), prefix, language) : sinceYearBegan(kind, end, prefix, language);
    if (periods > 1 && (titles != Titles::Plain || kind == PeriodKind::Quarter || end > dates.GetMaxDate())) {
        if (const QString part = partTitle(dates, periods, end, prefix, language); !part.isEmpty())
            return part;
    }
    return prefix == Prefix::For ? ForPeriodCaption(kind, end, language) : PeriodCaption(kind, end, language);
}
