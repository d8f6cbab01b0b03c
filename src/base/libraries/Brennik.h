#pragma once

#include "SelectCustomers.h"

// Exports of the library Brennik. Call InitDLL first. Quillon exports the same name, so don't include both headers in
// one file.
extern "C" {
// Host owns the dialogs; help pages stand in the data folder.
Q_DECL_EXPORT std::uint8_t InitDLL(QWidget *host, const char *helpFile);
// Shows the variant's counterparties; mode 0 allows editing. True: confirmed, and the list was updated.
Q_DECL_EXPORT std::uint8_t ChoiceCustomers(TSelectCustomers *record, std::uint8_t setting, std::int32_t mode);
// Chooses the counterparties of one row. True: confirmed, and `chosen` holds them; those chosen before keep their place
// and LinkID.
Q_DECL_EXPORT std::uint8_t SelectCustomersToItem(
    TSelectCustomersForItem *record, std::uint8_t setting, RecordList *chosen);
}
