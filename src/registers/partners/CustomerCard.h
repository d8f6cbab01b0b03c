#pragma once

#include "RoleChecks.h"

#include "widgets/Dialog.h"

// Name, codes and roles of one counterparty. One without a name is a new one.
class CustomerCard final : public Dialog {
public:
    CustomerCard(const TPartnerRecord &record, int activity, QWidget *parent);

    TPartnerRecord record() const;

protected:
    void updateControls() override;

private:
    const TPartnerRecord m_before;
    TPartnerRecord m_record;
    RoleChecks m_roles;
};
