#pragma once

#include <QDate>

#include <array>

// The official statement forms change now and then. A row keeps its name, flags, order, code and formula for each
// edition.
namespace FormEdition {

enum Index { Form1990, Form1996, Form1997, Form2000, Form2004, Form2007, Form2011, Form2011Y, Form2012, Count };

struct Start {
    const char *name; // as the tables of rows call it
    QDate from; // counted by the day after a period's last
};

inline const std::array<Start, Count> &starts()
{
    static const std::array<Start, Count> table = {{
        {"1990", QDate(1990, 1, 1)}, // precedes every variant
        {"1996", QDate(1996, 7, 1)},
        {"1997", QDate(1997, 2, 1)},
        {"2000", QDate(2000, 4, 1)},
        {"2004", QDate(2004, 1, 1)},
        {"2007", QDate(2007, 1, 1)},
        {"2011", QDate(2011, 2, 1)},
        {"2011Y", QDate(2012, 1, 1)}, // the year 2011 as a whole
        {"2012", QDate(2012, 2, 1)},
    }};
    return table;
}

} // namespace FormEdition
