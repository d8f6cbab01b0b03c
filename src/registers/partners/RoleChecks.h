#pragma once

#include "base/libraries/PartnerRecord.h"
#include "widgets/Fields.h"

// The roles that a user can give to a counterparty. They are called after what the enterprise does.
class RoleChecks {
public:
    static constexpr int Count = TPartnerRecord::ServiceSupplier;
    static QString caption(int activity, int role); // with its mnemonic

    void add(Fields *fields, int activity, const TPartnerRecord &record); // a role that is in use can't be unticked
    void store(TPartnerRecord &record) const;

private:
    std::array<bool, Count> m_checked = {};
};
