#include "VariantText.h"

#include "base/periods/PeriodCaption.h"

using namespace Qt::StringLiterals;

QString VariantText::kind(const TProjectDescription &variant) { return variant.isFact ? u"Факт"_s : u"План"_s; }

QString VariantText::periods(const TProjectDescription &variant)
{
    const QString first = PeriodCaption(variant.timeType, variant.fromTime),
                  last = PeriodCaption(variant.timeType, variant.toTime);
    return first == last ? first : u"%1 – %2"_s.arg(first, last);
}
