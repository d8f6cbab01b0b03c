#pragma once

#include "widgets/Dialog.h"

class TProject;

// Dialog for the accounting policy options of a variant.
class AccountingPolicy final : public Dialog {
public:
    AccountingPolicy(const TProject &project, QWidget *parent);

    void store(TProject &project) const;

private:
    int m_costSharing;
    bool m_propertyTax, m_landTax;
};
