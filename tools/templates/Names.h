#pragma once

#include "model/names/RowKey.h"
#include "model/rows/EcoSet.h"

#include <QStringList>

// The names that the tables of data/seed use in place of numbers. They are read from the headers in which the model
// defines them, so each stands once. An unknown name throws Error.
namespace Names {

int family(const QString &name); // "Costs"; "GlobalCashFlow": the family whose rows all variants share
QString ofFamily(int number);

// "CostRow.Wages". A row without a name by its group, "DirectCosts/256", a line of a statement as "Balance/2110".
// A name alone is looked for among `own`, such as CostRow, and belongs to no family in particular.
RowKey row(const QString &name, const QStringList &own = {});

// "Section Permanent": flags of economic rows, or of the kind of rows that is named.
EcoSet flags(const QString &names, const QString &own = {});

// The formula with numbers, as files have it. It names lines of the forecast balance, "Cash", other rows as above, and
// their values: "PartnerRow.Sales:AdvancesReceived".
QString inFormula(const QString &formula);

// The rows of other families that a formula reads, with their names as written.
std::vector<std::pair<QString, RowKey>> rowsIn(const QString &formula);

} // namespace Names
