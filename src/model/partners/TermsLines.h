#pragma once

#include <QString>

#include <array>
#include <optional>

class TVyrObject;
class TVyrItem;

// One line of a table of payment terms. The planned payments have a row for it, which gives its name and level.
struct TPrognosDef {
    int ident; // of that row
    std::optional<int> term = {}; // nothing: a heading
    bool hasPercent = true; // advances have none

    TVyrItem &row(const TVyrObject &asker) const;
    QString caption(const TVyrObject &asker) const;
    int level(const TVyrObject &asker) const;
};

// For RowGroup::Customers, Suppliers or AssetSuppliers in a variant of that activity.
std::array<TPrognosDef, 10> termsLines(int partnerGroup, int activity);
