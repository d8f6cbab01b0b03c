#pragma once

#include "PrimLoansForms.h"

#include "model/leasing/LeasingFamily.h"

// The leasing agreements: the parts of the accrued payments above their sum, then what is paid.
class TfmLeasings final : public TfmPrimaryLoans {
public:
    using TfmPrimaryLoans::TfmPrimaryLoans;
    void FormCreate() override;

protected:
    Wording wording() const override;
    std::vector<TVyrItem *> agreements() const override;
    TableSpec schedule(TVyrItem &agreement) const override;
    void completePrintout(Printout &printout, const TVyrItem &agreement, ExportTarget target) const override;
    void AddAgreement() override;
    void EditAgreement(TVyrItem &agreement) override;
    TVyrItem *neighbourOf(const TVyrItem &agreement) const override;
    void described() override;

private:
    TLeasingFamily &family() const;
    TLeasingItem *currentLease() const { return static_cast<TLeasingItem *>(currentAgreement()); }

    // Asks before it replaces what was typed.
    ViewButton leaseCommand(const QString &text, const QString &hint, std::function<void(TLeasingItem &)> edit) const;
    void addCommands(TableSpec &table) const;
    void addService();
    void renameService();
    void deleteService();
};
