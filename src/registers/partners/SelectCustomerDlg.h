#pragma once

#include "base/libraries/SelectCustomers.h"
#include "widgets/Dialog.h"
#include "widgets/ListView.h"

// Which counterparties of a variant take part in one of its rows.
class TfmSelectCustomer final : public Dialog {
public:
    TfmSelectCustomer(const TSelectCustomersForItem &request, const RecordList &chosen, QWidget *parent);

    void store(RecordList &chosen) const; // those chosen before keep their places

protected:
    void updateControls() override;

private:
    // Side by side, with the buttons that move between them.
    void addLists(const QString &available, const QString &chosen);
    void list(); // both sides
    void choose();
    void chooseAll(); // whom the search shows
    void dismiss();

    const TPartnersList m_partners;
    const int m_role;
    const QString m_others; // how the entry for the others is called here
    RecordList m_available, m_chosen;
    ListView *m_left, *m_right;
    QLineEdit *m_search;
    QPushButton *m_choose, *m_chooseAll, *m_dismiss;
    bool m_nothingToDecide = false;
};
