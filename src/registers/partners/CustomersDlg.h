#pragma once

#include "base/libraries/SelectCustomers.h"
#include "widgets/Dialog.h"
#include "widgets/ListView.h"

// The counterparties of a variant. Works on a copy of the variant's list.
class TfmCustomersDlg final : public Dialog {
public:
    TfmCustomersDlg(const TSelectCustomers &request, bool viewOnly, QWidget *parent);

    // Removed ones stay in the list, marked, until the program has deleted their rows.
    void store(TPartnersList &list) const;

protected:
    void updateControls() override;

private:
    void list();
    void listWith(int id);
    TPartnerRecord *current() const; // null: no selection, or the entry for the others
    void requireRoom(int moreRoles) const; // throws Error when the variant can't hold them
    int enlist(const TPartnersList &added); // all or, with an Error, none; answers the number of the first
    void change();
    void remove();
    void ImportCustomers();

    const int m_activity;
    const bool m_edits;
    TPartnersList m_partners;
    std::vector<TPartnerRecord *> m_shown;
    ListView *m_list;
    QPushButton *m_change = nullptr, *m_remove = nullptr;
};
