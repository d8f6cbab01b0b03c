#pragma once

#include "DateManager.h"

#include <QString>

#include <array>

// Captions of periods. A period is identified by the first day after it, and so is a moment.

enum class Language { Russian, English };
enum class MonthForm { Long, Short };

inline constexpr std::array MonthNames = {u"январь", u"февраль", u"март", u"апрель", u"май", u"июнь", u"июль",
    u"август", u"сентябрь", u"октябрь", u"ноябрь", u"декабрь"};
inline constexpr std::array MonthNamesGenitive = {u"января", u"февраля", u"марта", u"апреля", u"мая", u"июня", u"июля",
    u"августа", u"сентября", u"октября", u"ноября", u"декабря"};

QString PeriodKindName(PeriodKind kind); // "Квартал"

QString PeriodCaption(
    PeriodKind kind, QDate end, Language language = Language::Russian, MonthForm form = MonthForm::Long);
QString ForPeriodCaption(PeriodKind kind, QDate end, Language language = Language::Russian); // "за январь 2011 г."
QString OnDateCaption(QDate date, Language language = Language::Russian); // "на 31.12.2011 г."
QString DateToText(QDate date); // "31.12.2011"

// From the period that ends at firstEnd to the one that ends at lastEnd.
enum class Prefix { None, For };
QString PeriodRangeCaption(
    PeriodKind kind, Prefix prefix, QDate firstEnd, QDate lastEnd, Language language = Language::Russian);

// Completes the caption of a period whose values count from the beginning of the year: "за январь-март 2010 г."
QString MakePeriodCaption(PeriodKind kind, const QString &caption, Language language = Language::Russian);

struct CumulativeCaption {
    bool previousYear = false, fromYearStart = false, singleLine = false;
};
QString CumulativePeriodCaption(PeriodKind kind, QDate end, CumulativeCaption which); // "За 9 месяцев", "2011 г." below
