#pragma once

#include "ProjectDescription.h"

#include <memory>

// An outside source of an enterprise's details for the headers of exported forms. This program comes without one, so
// its exports use the variant's own description.
class OrgInfo {
public:
    virtual ~OrgInfo() = default;

    virtual void OrgInfoSelectEnterprise(int number) = 0;
    virtual void OrgInfoSelectVariant(int number) = 0;

    // Of what is selected; empty if unknown.
    virtual QString OrgInfoGetName() const = 0;
    virtual QString OrgInfoGetINN() const = 0;
    virtual QString OrgInfoGetOKPO() const = 0;
    virtual QString OrgInfoGetOKVED() const = 0;
    virtual QString OrgInfoGetActivity() const = 0;
    virtual QString OrgInfoGetActivityByOKVED() const = 0;
    virtual QString OrgInfoGetOKDP() const = 0;
    virtual QString OrgInfoGetOwnershipCode() const = 0;
    virtual QString OrgInfoGetLegalFormCode() const = 0;
};

std::unique_ptr<OrgInfo> CreateOrgInfo(); // null: none is installed

// The variant's description, with the details that the source knows in place of its own.
TProjectDescription describedForForms(TProjectDescription variant, OrgInfo *source = CreateOrgInfo().get());
