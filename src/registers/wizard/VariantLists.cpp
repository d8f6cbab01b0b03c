#include "VariantLists.h"

#include "base/Activity.h"
#include "base/money/Currency.h"
#include "base/periods/PeriodCaption.h"

using namespace Qt::StringLiterals;

VariantLists::Options VariantLists::activities(bool isFact, int current)
{
    QList<int> kinds = {
        Activity::Production, Activity::Trade, Activity::Services, Activity::Agriculture, Activity::Other};
    if (isFact)
        kinds << Activity::SimplifiedTax;
    if (current == Activity::Mixed)
        kinds << Activity::Mixed;
    Options options;
    for (int kind : kinds)
        options.append({Activity::toStored(kind), Activity::name(kind)});
    return options;
}

VariantLists::Options VariantLists::intervals()
{
    Options options;
    for (PeriodKind kind : {PeriodKind::Year, PeriodKind::Quarter, PeriodKind::Month})
        options.append({int(kind), PeriodKindName(kind)});
    return options;
}

VariantLists::Options VariantLists::currencies(int current)
{
    Options options;
    for (const Currency::Entry &currency : Currency::list()) {
        if (!currency.isPast || currency.code == current)
            options.append({currency.code, QString::fromUtf16(currency.usualName)});
    }
    if (current > 0
        && std::none_of(options.begin(), options.end(), [current](const auto &option) { return option.id == current; }))
        options.append({current, u"код %1"_s.arg(current)});
    return options;
}

VariantLists::Options VariantLists::scales()
{
    Options options;
    for (const Currency::Scale &scale : Currency::scales())
        options.append({scale.id, QString::fromUtf16(scale.name).toLower()});
    return options;
}

VariantLists::Options VariantLists::periods(PeriodKind kind, Case grammar)
{
    Options options;
    for (int month = 1; month <= 12 && kind != PeriodKind::Year; month += monthsPerPeriod(kind)) {
        if (kind == PeriodKind::Quarter)
            options.append(
                {month, (grammar == Case::From ? u"%1-го квартала"_s : u"%1-й квартал"_s).arg(month / 3 + 1)});
        else
            options.append({month,
                QString::fromUtf16((grammar == Case::From ? MonthNamesGenitive : MonthNames)[std::size_t(month - 1)])});
    }
    return options;
}
