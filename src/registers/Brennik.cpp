#include "base/libraries/Brennik.h"

#include "partners/CustomersDlg.h"
#include "partners/SelectCustomerDlg.h"

#include <QApplication>
#include <QPointer>

// The library's entry points; all else in it is hidden.

namespace {

QPointer<QWidget> hostWindow;

} // namespace

std::uint8_t InitDLL(QWidget *host, const char *)
{
    hostWindow = host;
    return qobject_cast<QApplication *>(QCoreApplication::instance()) != nullptr;
}

std::uint8_t ChoiceCustomers(TSelectCustomers *record, std::uint8_t, std::int32_t mode)
{
    TfmCustomersDlg dialog(*record, mode != 0, hostWindow);
    if (!dialog.run())
        return false;
    dialog.store(*record->PartnerList);
    return true;
}

std::uint8_t SelectCustomersToItem(TSelectCustomersForItem *record, std::uint8_t, RecordList *chosen)
{
    if (record->PartnerList)
        record->PartnerList->SetSorted(true);
    TfmSelectCustomer dialog(*record, *chosen, hostWindow);
    if (!dialog.run())
        return false;
    dialog.store(*chosen);
    return true;
}
