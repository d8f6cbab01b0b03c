#pragma once

#include "ui/views/PrimaryForm.h"

class TableModel;

// The printout of a balance sheet or a report, as the official form of its period wants it. Periods before April 2000
// have none. A document gets the form's own lines; a workbook keeps the rows of the window.
// Throws Error without the form's layout.
Printout asStandardForm(Printout printout, ExportTarget target, const TProject &project, const TableModel &window);
