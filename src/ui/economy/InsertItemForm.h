#pragma once

#include "ItemDialog.h"

// Asks where a new row goes and what it is called, or which deleted one comes back.
class TInsertItemForm : public TCustomChangedDialog {
public:
    TInsertItemForm(TVyrItem &parent, QWidget *window, const InsertRules &rules = {});

    TVyrItem &parentRow() const { return *edit().parent; }
    QString name() const { return edit().name; }
    TVyrItem *restored() const { return edit().restored; } // nothing: a new row
};
