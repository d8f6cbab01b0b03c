#pragma once

#include "model/partners/PartnerLinks.h"
#include "ui/views/TableSpec.h"

class TViewManager;

// What the user does with the counterparties of a variant, and with those of one row.

void ShowCustomerInfo(TViewManager *variant, QWidget *parent); // the directory; nothing: no variant is open

// The commands of a window that is bound to the owner of partner rows of that group.
ViewButton choosesPartners(int group, const QString &whom); // "покупателей"
ViewButton changesPartner(const QString &whose); // "покупателя"
ViewButton deletesPartner(const QString &whom);
ViewButton copiesBetweenPartners(); // the value of the current column, or all values
Dragging reordersPartners();

inline const TCustomerItem &partnerRow(const TVyrItem &row) { return dynamic_cast<const TCustomerItem &>(row); }
bool isForeignPartner(const TVyrItem &row, const Cell &);
QString debtTitle(const TVyrItem &debt); // its name, fit to stand alone
