#pragma once

#include "RoleChecks.h"

#include "widgets/Dialog.h"

// Asks for the roles of counterparties imported from a file.
class ImportCard final : public Dialog {
public:
    ImportCard(int count, int activity, QWidget *parent);

    const TPartnerRecord &record() const { return m_record; } // holds the roles

protected:
    void updateControls() override;

private:
    TPartnerRecord m_record;
    RoleChecks m_roles;
};
