#pragma once

#include <QDate>

#include <span>

class TVyrItem;

// Takes over what `source` holds for the same dates, by the codes that both rows know and in the money unit of the target.
// The values are stored as they are: nothing follows from them.
void copyPeriods(const TVyrItem &source, TVyrItem &target);
void copyPeriods(const TVyrItem &source, TVyrItem &target, std::span<const QDate> dates); // of these dates alone
