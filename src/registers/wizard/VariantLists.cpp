#include "VariantLists.h"

#include "base/Activity.h"
#include "base/PeriodCaption.h"

using namespace Qt::StringLiterals;

VariantLists::Options VariantLists::activities(bool isFact, int current)
{
    QList<int> kinds = {Activity::Production, Activity::Trade, Activity::Services, Activity::Agriculture, Activity::Other};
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
    return {{int(PeriodKind::Year), u"Год"_s}, {int(PeriodKind::Quarter), u"Квартал"_s}, {int(PeriodKind::Month), u"Месяц"_s}};
}

VariantLists::Options VariantLists::currencies(int current)
{
    Options options{{810, u"рубль"_s}, {840, u"доллар США"_s}, {978, u"ЕВРО"_s}, {826, u"фунт стерлингов"_s}, {392, u"японская йена"_s}};
    if (current == 48)
        options.append({48, u"немецкая марка"_s});
    else if (current == 22)
        options.append({22, u"французский франк"_s});
    else if (current > 0 && std::none_of(options.begin(), options.end(), [current](const auto &option) { return option.id == current; }))
        options.append({current, u"код %1"_s.arg(current)});
    return options;
}

VariantLists::Options VariantLists::scales()
{
    return {{0, u"единицы"_s}, {3, u"тысячи"_s}, {6, u"миллионы"_s}, {9, u"миллиарды"_s}};
}

VariantLists::Options VariantLists::periods(PeriodKind kind, Case grammar)
{
    Options options;
    for (int month = 1; month <= 12 && kind != PeriodKind::Year; month += monthsPerPeriod(kind)) {
        if (kind == PeriodKind::Quarter)
            options.append({month, (grammar == Case::From ? u"%1-го квартала"_s : u"%1-й квартал"_s).arg(month / 3 + 1)});
        else
            options.append({month, QString::fromUtf16((grammar == Case::From ? MonthNamesGenitive : MonthNames)[std::size_t(month - 1)])});
    }
    return options;
}
