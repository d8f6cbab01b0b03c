#pragma once

#include "ui/views/TableSpec.h"

// One column under each period. A partner with a money unit of its own is entered by the second code.
struct PartnerColumn {
    QString caption;
    int code, ownCode = code;
    RowBool editable = storable;
};

// The partner rows of one owner in that group, under the owner as their total. A partner with a money unit of its own
// has three lines: its name, its values in the variant's unit, and in its own.
TableSpec byPartner(TVyrItem &owner, int group, const std::vector<PartnerColumn> &columns);

// Gives its chart a title that names the owner: "По товару".
void entitleChart(TableSpec &table, const QString &words);

// Lets the user choose, delete and reorder the partners in such a table.
void addPartnerChoice(TableSpec &table, const TVyrItem &owner, int group);

// The owner stands out as the total of its partners.
decltype(TableSpec::look) partnerLook(const TVyrItem &owner);
