#pragma once

#include "ui/views/PrimaryForm.h"
#include "ui/views/TableSpec.h"

class TableModel;
class TFactInputFlowFamily;

// The cash-flow report as the official form 4. Its lines are those that the window shows.

ExportSpec flowExportSpec(const TFactInputFlowFamily &report, int period, const QStringList &captions);
Printout asFlowForm(Printout printout, ExportTarget target, const TProject &project, const TableModel &window);
