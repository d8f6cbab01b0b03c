#pragma once

#include "widgets/Dialog.h"

class TProject;

// The elements of the accounting policy by which a variant is reckoned.
class AccountingPolicy final : public Dialog {
public:
    AccountingPolicy(const TProject &project, QWidget *parent);

    void store(TProject &project) const;

private:
    int m_costSharing;
    bool m_propertyTax, m_landTax;
};
