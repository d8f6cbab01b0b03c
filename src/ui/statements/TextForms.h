#pragma once

#include "printout/Printout.h"

class TableModel;
class TProject;

// The printout of a balance sheet or a report, laid out for a text file after the official form of its period.
Printout asTextForm(Printout printout, const TProject &project, const TableModel &window);
