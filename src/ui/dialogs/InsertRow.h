#pragma once

#include "model/names/EcoFlag.h"
#include "model/rows/VyrItem.h"
#include "widgets/Fields.h"

#include <functional>

using RowTest = std::function<bool(const TVyrItem &row)>;

// What a window offers to a user who adds a row: where it can go, which deleted rows can come back there, and a name.
struct InsertRules {
    // The stem of proposed names; by default the parent's name.
    std::function<QString(const TVyrItem &parent)> nameOf = {};
    std::function<TVyrItem *(const TVyrItem &)> parentOf = {}; // the next place to offer; else the row above
    EcoSet hidden = {EcoFlag::Permanent}; // deleted rows with one of these flags are not offered for restoring
    RowTest returnsByItself = {}; // nor are these: the program shows and hides them
    int parentLevels = 2; // places offered above the first one
    int levelsBesideRow = 1; // the same where the first place is not the current row, but its parent
    std::function<QString(const TVyrItem &place)> titleOf = {}; // in the list of places; else its name
    RowTest onlyRestores = {}; // further parents under which no new rows can stand
    int uncounted = 0; // rows below the parent that the number in a proposed name leaves out

    std::vector<TVyrItem *> places(TVyrItem &first, const TVyrItem *current = nullptr) const;
    std::vector<TVyrItem *> restorable(const TVyrItem &parent) const;
    QString proposeName(const TVyrItem &parent) const; // "Продукция 4"; empty where rows are only restored
};

// Adds the field for the place of a new row to a dialog whose first list is that of names. Who clicks on the
// place before a name is typed goes on with the name.
QComboBox *addPlaceChoice(Fields &fields, int &place, const QList<Fields::Option> &places);
