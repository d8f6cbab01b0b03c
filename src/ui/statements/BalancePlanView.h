#pragma once

#include "ui/views/PrimaryGridForm.h"

// The forecast balance: a read-only balance sheet at the end of each period that the display settings choose.
class TBalancePlanForm final : public TPrimaryGridForm {
public:
    using TPrimaryGridForm::TPrimaryGridForm;
    void FormCreate() override;

protected:
    TableSpec describe(const ViewContext &c) const override;
    bool isReadOnly() const override { return true; }
};
