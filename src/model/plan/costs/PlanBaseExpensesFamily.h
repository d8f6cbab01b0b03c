#pragma once

#include "model/economy/EcoFamily.h"
#include "model/names/Groups.h"

// What the cost families of all plans share: the totals of wages and contributions, the base of the VAT on costs,
// and the property and land tax while they count as costs.
class TPlanBaseExpensesFamily : public TEcoFamily, public OptionUser {
public:
    explicit TPlanBaseExpensesFamily(Family::Number family = Family::Costs) : TEcoFamily(family) { }

    void Parse() override; // descendants make their own rows first
    void optionChanges(char letter, bool on) override;

protected:
    int highestIdent() const override { return INT16_MAX - RowGroup::Suppliers; }
    TVyrItem &ownRow(ItemId id) const; // a missing one is an error
    void ensureProfitChange(TVyrItem &revenue); // the row that shows it less the costs

    // Steps of an evaluation
    void takeTaxes(PeriodRange periods); // the rates of contributions, and the property and land tax
    void evaluateWages(PeriodRange periods); // before the tree: each row's contribution base needs their total
    void CalcNDSBase(PeriodRange periods); // the other variable costs and the overheads that bear VAT
    void checkOpeningMaterials();

private:
    void showTaxRow(ItemId id, bool shown);
};
