#pragma once

#include "PeriodRange.h"

#include <QDate>

#include <span>
#include <vector>

struct ValueColumn;
class TVyrItem;
class VariantContext;

// The periods of two variants that end on the same day.
struct SamePeriod {
    int source, target;
};
std::vector<SamePeriod> samePeriods(const TVyrItem &source, const TVyrItem &target);

PeriodRange addedPeriods(const TVyrItem &source, const TVyrItem &target); // of the target, after the source's end

// The period of `source` that is the last one before a later variant starts; 0 for any other variant.
int laterStart(const VariantContext &source, const VariantContext &target);

bool isStock(const ValueColumn &column); // it has an opening amount that goes on until something moves

// Copies the values of the periods with the same dates, for the codes that both rows have. No follow-ups run. Money
// needs no conversion, since it is always stored in whole units. A closing stock becomes the opening stock of a later
// variant, unless it is a shortage; an earlier variant opens with the same stocks as the source.
void copyPeriods(const TVyrItem &source, TVyrItem &target);
void copyPeriods(const TVyrItem &source, TVyrItem &target, std::span<const QDate> dates); // of these dates alone
