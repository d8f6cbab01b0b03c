#pragma once

#include <QString>

#include <cstdint>

// What the program and the directory both know of counterparties. Trade and services have words of their own. Activity:
// that of ProjectCreateStruct.
namespace PartnerConsts {

// The numbers of payment terms: a variant keeps one row of them for each role of each counterparty.
inline constexpr int FirstIdent = 21, LastIdent = INT16_MAX;

QString others(int activity, int role); // name of the entry that stands for all unlisted counterparties of a role
QString groupTitle(int activity, int role); // what is bought from them or sold to them; empty for the later roles

} // namespace PartnerConsts
