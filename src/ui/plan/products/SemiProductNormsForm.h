#pragma once

#include "ui/materials/NormsForm.h"

// How much of one semi-product the other products use. These norms are always quantities.
class TfmSemiProductNormatives final : public TExpensesNormativesForm {
public:
    using TExpensesNormativesForm::TExpensesNormativesForm;
    void FormCreate() override;

protected:
    NormList *GetResourceHost(TVyrItem &resource) const override;
    bool CanUseProduct(const TVyrItem &product) const override;
    void applyChoices(std::span<const NormChoice> choices) override;
    TableSpec describe(const ViewContext &context) const override;
    QString GetShortTitle() const override { return QStringLiteral("Расход полуфабрикатов"); }

private:
    void changeNormMethod();
};
