#pragma once

#include "IRTFCell.h"

// A row of a table. The cells that it gets later take over its font.
class IRTFRow : public IRTFObject {
public:
    virtual int GetCellCount() const = 0;
    virtual Ref<IRTFCell> GetCell(int index) const = 0; // null: there is none

    int GetCount() const override { return GetCellCount(); }

protected:
    ObjectKind objectKind() const override { return ObjectKind::Row; }
};
