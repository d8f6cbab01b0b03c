#pragma once

#include "AgreementFields.h"

#include "model/leasing/LeasingItem.h"
#include "widgets/Dialog.h"

// The terms of a leasing agreement: a new one, or one that exists and keeps its money unit.
class TfmOneLeasing final : public Dialog {
public:
    TfmOneLeasing(const LeasingItemCreateStruct &proposed, const TDateManager &periods, QWidget *parent);
    TfmOneLeasing(const TLeasingItem &agreement, QWidget *parent);

    LeasingItemCreateStruct terms() const;

protected:
    void updateControls() override;

private:
    void followUnit();

    LeasingItemCreateStruct m_terms;
    TermChoice m_term;
    MoneyUnitChoice m_unit;
    double m_shownScale;
    int m_commission, m_creditFee;
    QCheckBox *m_initialValueField;
    TNumInp *m_costField, *m_creditField;
    std::vector<QLabel *> m_unitLabels; // beside the amounts
};
