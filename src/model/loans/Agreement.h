#pragma once

#include "base/money/Currency.h"
#include "base/money/Fixed.h"
#include "base/periods/DateManager.h"
#include "model/rows/PeriodRange.h"

class TagReader;
class TagWriter;
class TVyrItem;

// What loan and leasing agreements share. An agreement keeps dates, not periods, so that it means the same in a
// variant with other periods, also where it outlasts the plan. A date names the period that ends on it or next after
// it.

int periodOfDate(const TDateManager &periods, QDate date); // 0 before the plan; after its end the periods count on

struct AgreementTerm {
    QDate start = {}, end = {};

    PeriodRange in(const TDateManager &periods) const; // its planned periods
    PeriodRange wholeIn(const TDateManager &periods) const; // with those after the plan's end
    bool overlaps(const TDateManager &periods) const;
    AgreementTerm shifted(int months) const { return {start.addMonths(months), end.addMonths(months)}; }
    bool operator==(const AgreementTerm &) const = default;
};

void writeDate(TagWriter &writer, QDate date);
QDate readDate(TagReader &reader);
double readScale(TagReader &reader); // never one that can't be divided by

// What may be left when each period's amount is typed as exactly as the windows take it.
Fixed roundingOfEntries(const MoneyUnit &unit, PeriodRange periods);

// Copying into a variant with other periods.

// The last period of `source` that is over when `target` starts; 0 if there is none.
int lastPeriodBefore(const TDateManager &source, const TDateManager &target);

// For amounts and rates per period: each goes to the period in which its own ends, so that months add up to quarters.
void regroupColumn(const TVyrItem &source, TVyrItem &target, int column);
