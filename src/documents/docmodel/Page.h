#pragma once

#include "documents/IRTFAlignment.h"

#include <cmath>

// Lengths are kept in whole twips, a twentieth of a point; the program gives them in the document's unit.
inline int toTwips(double length, IRTFAlignment::Unit unit)
{
    const double twips = unit == IRTFAlignment::Centimetres ? length * 144000 / 254
        : unit == IRTFAlignment::Inches                     ? length * 1440
                                                            : length;
    return int(std::nearbyint(qBound(-1e9, twips, 1e9))); // halves go to the even neighbour
}

inline double fromTwips(int twips, IRTFAlignment::Unit unit)
{
    return unit == IRTFAlignment::Centimetres ? twips * 254.0 / 144000
        : unit == IRTFAlignment::Inches       ? twips / 1440.0
                                              : twips;
}

// Margins and other page settings of a document.
struct PageSetup {
    IRTFAlignment::Unit unit = IRTFAlignment::Centimetres;
    int leftMargin = 1701, rightMargin = 851, topMargin = 1134, bottomMargin = 1134, gutter = 0;
};

// The measures of an A4 page.
struct Page {
    PageSetup setup = {};
    bool landscape = false;

    int width() const { return landscape ? 16838 : 11906; }
    int height() const { return landscape ? 11906 : 16838; }
};
