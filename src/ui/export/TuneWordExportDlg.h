#pragma once

class QWidget;
class TViewManager;

// Lets the user set up the export of the active window and what holds for all exports.
void ShowWordExportDialog(const TViewManager &views, QWidget *window);
