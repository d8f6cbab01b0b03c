#pragma once

class TGraphicReflexList;

// These complete the chart of the marked rows of an economic table.

// Quantities and prices: one unit of measure stands at the axis, different ones behind the names.
void nameUnits(TGraphicReflexList &chart);
void chartQuantities(TGraphicReflexList &chart); // the same, of a table that has nothing else
void chartStaff(TGraphicReflexList &chart, int monthsInPeriod); // 0: the pay is that of a whole period
