#pragma once

#include "model/rows/DeletedData.h"

#include <QString>

class TFinLocalInpItem;

// Rows that the user adds below those of an official form. Revenue and cost price have the same ones: what happens to a
// row below the first happens to that of the same name below the second, and the other way round.

TFinLocalInpItem &addUserRow(TFinLocalInpItem &parent, const QString &name);
void renameUserRow(TFinLocalInpItem &row, const QString &name);
void deleteUserRow(TFinLocalInpItem &row, DeletedData answer);
TFinLocalInpItem *twinRowOf(const TFinLocalInpItem &row); // the one that goes with it, if there is any
