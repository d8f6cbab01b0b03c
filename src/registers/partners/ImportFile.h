#pragma once

#include "base/libraries/PartnerRecord.h"

#include <QStringList>

#include <vector>

// Counterparties out of a text file (.csm): after the line "[Контрагенты]" one a line, as name;INN;OKPO.
struct TImportFile {
    // A counterparty with its line number, counted from 1.
    struct Customer : TOrgInfo {
        int line;
    };

    static TImportFile Open(const QString &path); // throws Error when it isn't such a file

    std::vector<Customer> customers;
    QStringList problems; // lines that hold no counterparty, and why
};
