#pragma once

#include "RoleChecks.h"

#include "widgets/Dialog.h"

// A file tells who the counterparties are, the user what they do.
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
