#pragma once

#include "Printout.h"

// How a sheet is printed: a table that is too wide goes on to the right, on pages that repeat its names.
struct SheetPages {
    bool landscape = false;
    int periods = 1; // on each page
    int across = 1; // pages side by side
    int down = 1;
    double scale = 1;
};

// Lengths in points at full size.
struct SheetSize {
    double names = 0; // the columns before the periods
    double period = 0;
    int periods = 1;
    double height = 0;
    double header = 0; // of the table, which each page repeats
};

struct PageWishes {
    int periods = 0; // on each page; 0: as many as stay readable
    std::optional<bool> landscape = {}; // none: where that saves pages
    bool oneDown = false; // each page holds all rows
};

// The fewest pages on which the type stays readable, in the largest type.
SheetPages fewestPages(const SheetSize &sheet, const PrintSettings &margins, const PageWishes &wishes = {});
