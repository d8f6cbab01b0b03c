#include "PeriodTitles.h"

#include "base/libraries/ProjectCreateStruct.h"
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
    return end > last || *index < periods
        ? PeriodRangeCaption(dates.kind(), prefix, dates.GetDate(first), last, language)
        : QString();
}

} // namespace

QString periodTitle(const VariantContext &variant, Titles titles, int periods, QDate end, Language language)
{
    const TDateManager &dates = variant.periods();
    // What a strategic plan shows before its first period is fact.
    const bool isPast = variant.GetIsFact()
        || (variant.GetPlanKind() == ProjectCreateStruct::StrategicPlan && end < dates.GetMinDate());
    const Prefix prefix = isPast ? Prefix::For : Prefix::None;
    const PeriodKind kind = kindOf(dates.kind(), periods);
    const auto caption = [&](PeriodKind of, QDate ofEnd) {
        return prefix == Prefix::For ? ForPeriodCaption(of, ofEnd, language) : PeriodCaption(of, ofEnd, language);
    };
    if (titles == Titles::OnDate)
        return OnDateCaption(std::min(end, dates.GetMaxDate()), language);
    if (titles == Titles::Cumulative) {
        const PeriodKind last = end > dates.GetMaxDate() ? dates.kind() : kind;
        return MakePeriodCaption(last, caption(last, std::min(end, dates.GetMaxDate())), language);
    }
    if (periods > 1 && (titles != Titles::Plain || kind == PeriodKind::Quarter || end > dates.GetMaxDate())) {
        if (const QString part = partTitle(dates, periods, end, prefix, language); !part.isEmpty())
            return part;
    }
    return caption(kind, end);
}
