#pragma once

#include "base/PartnerRecord.h"

#include <QStringList>

#include <vector>

// Counterparties out of a text file (.csm): after the line "[Контрагенты]" one a line, as name;INN;OKPO.
struct TImportFile {
    static TImportFile Open(const QString &path); // throws Error when it isn't such a file

    std::vector<TOrgInfo> customers;
    QStringList problems; // lines that hold no counterparty, and why
};
