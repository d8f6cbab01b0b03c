#pragma once

#include "model/partners/CustomerItem.h"
#include "widgets/Dialog.h"

class IShell;
class QAbstractButton;
class TProject;

// Asks to which other partner of the same owner the values of a row are copied: those of one code, or all of them.
class TChoiceCustomersForCopyDlg final : public Dialog {
public:
    TChoiceCustomersForCopyDlg(const TCustomerItem &source, int code, QWidget *parent);

    TCustomerItem &target() const { return *m_targets.at(std::size_t(m_target)); }
    bool copiesAll() const { return m_extent == AllValues; }
    bool clearsSource() const { return m_clears; }

protected:
    void updateControls() override;

private:
    enum Extent { OneCode, AllValues };

    const TCustomerItem &m_source;
    const bool m_isMoney;
    std::vector<TCustomerItem *> m_targets;
    int m_target = 0, m_extent = OneCode;
    bool m_clears = false;
    Fields *m_fields;
    QAbstractButton *m_all = nullptr, *m_clear = nullptr;
};

// Asks first if the other row has numbers where this one is empty. True: confirmed.
bool CopyCustomerData(TProject &project, TCustomerItem &source, int code, IShell &shell, QWidget *parent);
