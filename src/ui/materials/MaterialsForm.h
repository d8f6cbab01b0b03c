#pragma once

#include "ui/economy/IOEcoForm.h"

// What is bought, used and sold of each material: quantities on one page, sums and prices on the other, and below
// both the stock of the current one.
class TIOMatResourcesForm : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    enum PageNumber { QuantityPage, CostPage };

    std::vector<Page> describePages(const ViewContext &context) const override;
    virtual void addTo(TableSpec &table, PageNumber page) const = 0; // what facts or plans alone have
    QString check() const override;
};

class TIOFactMatResourcesForm final : public TIOMatResourcesForm {
public:
    using TIOMatResourcesForm::TIOMatResourcesForm;

protected:
    void addTo(TableSpec &table, PageNumber page) const override;
};

RowLook materialLook(const TVyrItem &row, const Cell &cell); // the standard groups are headings

void registerMaterialViews();
