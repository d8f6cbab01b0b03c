#include "ReportYears.h"

#include "model/economy/CalendarPoints.h"
#include "model/objects/VariantContext.h"

int firstReport(const VariantContext &variant)
{
    const QDate start = variant.periods().GetDate(0), workStart = variant.GetBeginningWorkDate();
    const bool wasAtWork = !variant.GetIsFact() || !workStart.isValid() || workStart < start; // a plan always asks
    return wasAtWork && !startsYear(variant.periods(), 1) ? 0 : 1;
}

bool startsYear(const VariantContext &variant, int period)
{
    return period <= firstReport(variant) || startsYear(variant.periods(), period);
}
