#pragma once

#include "SelectCustomers.h"

// Exports of the library Brennik. InitDLL comes first; a library of another name has one too, so their headers don't
// meet in one source file.
extern "C" {
Q_DECL_EXPORT std::uint8_t InitDLL(
    QWidget *host, const char *helpFile); // host owns the dialogs; help pages stand in the data folder
// The variant's list. mode: 0 to edit it, else to look at it. True: confirmed, and the list has been changed.
Q_DECL_EXPORT std::uint8_t ChoiceCustomers(TSelectCustomers *record, std::uint8_t setting, std::int32_t mode);
// Those of one row. True: confirmed, and chosen holds exactly them; who was there before keeps his place and LinkID.
Q_DECL_EXPORT std::uint8_t SelectCustomersToItem(
    TSelectCustomersForItem *record, std::uint8_t setting, RecordList *chosen);
}
