#pragma once

#include "ui/economy/IOEcoForm.h"

// What is bought or built in the plan: the costs of each object by period, and the date of its commissioning.
class TInvestForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &context) const override;
};

// The profit and the depreciation that were accumulated before the plan.
class TfmOwnMeans final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &context) const override;
};

// How much of them pays for investments in each period, and what is left.
class TfmOwnMeansToInvest final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &context) const override;
};
