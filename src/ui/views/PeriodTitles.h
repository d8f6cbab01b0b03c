#pragma once

#include "base/periods/PeriodCaption.h"

class VariantContext;

// What stands above the columns of a period.
enum class Titles {
    Periods, // January 2012; a shown period that is cut at the variant's edge tells what is in it
    Plain, // the same, cut or not
    Cumulative, // from the year's beginning
    OnDate, // values of a day
};

// `periods` of the variant are shown as one; `end` is the first day after them.
QString periodTitle(
    const VariantContext &variant, Titles titles, int periods, QDate end, Language language = Language::Russian);
