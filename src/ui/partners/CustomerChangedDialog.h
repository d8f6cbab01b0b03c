#pragma once

#include "model/partners/CustomerItem.h"
#include "ui/dialogs/MoneyUnitChoice.h"
#include "widgets/Dialog.h"

class IShell;

// What the user can change of a customer's or supplier's row.
struct PartnerTraits {
    MoneyUnit unit;
    bool isForeign; // sold for export, or bought by import
};

class TCustomerChangedDialog final : public Dialog {
public:
    TCustomerChangedDialog(const TCustomerItem &row, QWidget *parent);

    PartnerTraits traits() const { return {m_unit.unit(), m_isForeign}; }

private:
    MoneyUnitChoice m_unit;
    bool m_isForeign;
};

// Runs the dialog. A new mark that would reach other rows of the counterparty is confirmed first, else it is left out.
std::optional<PartnerTraits> ChangeCustomerItem(const TCustomerItem &row, IShell &shell, QWidget *parent);
