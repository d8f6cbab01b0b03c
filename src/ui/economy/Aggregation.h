#pragma once

#include "RowCommands.h"

// Gathers rows of one parent under a new sum row.
struct Aggregation {
    QString caption; // of the dialog
    int maxDepth; // no row may come to lie deeper
    // Makes the sum row, mostly from the params of the first row, within a command. They hold its name already.
    std::function<TVyrItem &(TVyrItem &parent, ItemParams params)> build;
    std::function<TVyrItem *(TVyrItem &current)> parentFor = {}; // whose rows are offered; else the row's parent
    std::function<bool(const TVyrItem &first, const TVyrItem &other)> fitTogether = {}; // else all do
    std::function<void(TVyrItem &row)> gathered = {}; // it now stands under the sum row
    RowTest enabled = {}; // else for a row with siblings
};

ViewButton aggregates(Aggregation aggregation); // "Агрегирование ..."

bool CanAggregate(const TVyrItem &row, int level, int maxLevel); // one level down, its tree is not too deep
