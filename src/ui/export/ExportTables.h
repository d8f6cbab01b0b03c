#pragma once

#include <QStringList>

#include <vector>

class QWidget;
class TPrimaryForm;

// Asks which of the windows go into a workbook. None: cancelled.
std::vector<TPrimaryForm *> SelectTablesForExcel(const std::vector<TPrimaryForm *> &views, QWidget *window);

// Names the tables that are left out because they have too many columns.
void ShowXLExceedDlg(const QStringList &names);
