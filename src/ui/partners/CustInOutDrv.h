#pragma once

#include "base/libraries/SelectCustomers.h"

class TProject;

// Calls into the directory of counterparties, the library Brennik. All throw when it can't be loaded.

// True: the user has confirmed, and the variant's list is changed.
bool CallChoiceCustomers(TSelectCustomers &record, bool readOnly, QWidget *parent);
// True: the user has confirmed, and `chosen` holds the counterparties of the row.
bool CallSelectCustomersToItem(TSelectCustomersForItem &record, RecordList &chosen, QWidget *parent);
// False also where the library keeps no general list.
bool CallLinkPartnersToDB(TSelectCustomers &record, QWidget *parent);

TSelectCustomers directoryRecord(TProject *variant); // only a plan has a list
