#pragma once

#include "model/rows/DeletedData.h"

#include <QStringList>

#include <optional>

class IShell;

struct Deletion {
    QString row;
    DeletedData data;
    QStringList headings = {}; // above it, where its data could stay
    QString alsoDeleted = {}; // a sentence about what goes with it
};

// Asks whether to delete a row, and says what becomes of its data. Where they could as well stay in the heading, a
// second question lets the user choose: the answer is Go or Stay. Nothing: the row stays.
std::optional<DeletedData> askDeletion(IShell &shell, const Deletion &deletion);
