#pragma once

#include <QString>

// How counterparties are called; trade and services have words of their own. Activity: that of ProjectCreateStruct.
namespace PartnerConsts {

QString others(int activity, int role); // name of the entry that stands for all unlisted counterparties of a role
QString groupTitle(int activity, int role); // what is bought from them or sold to them; empty for the later roles

} // namespace PartnerConsts
