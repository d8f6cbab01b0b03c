#pragma once

#include <QDate>

#include <span>
#include <vector>

class TVyrItem;

// The periods of two variants that end on the same day.
struct SamePeriod {
    int source, target;
};
std::vector<SamePeriod> samePeriods(const TVyrItem &source, const TVyrItem &target);

// Takes over what `source` holds for the same dates, by the codes that both rows know. Nothing follows from the values,
// and money needs no conversion: the unit in which a variant shows it is none in which it is kept.
void copyPeriods(const TVyrItem &source, TVyrItem &target);
void copyPeriods(const TVyrItem &source, TVyrItem &target, std::span<const QDate> dates); // of these dates alone
