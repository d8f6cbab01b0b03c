#pragma once

class TPrimaryForm;
class TViewManager;

// The commands that export windows. Each stores what is being typed, asks for a file and writes it whole or not at all.
// They throw Error when the file can't be written.

void ExportActiveViewToDocument(TViewManager &views); // DOCX, RTF or HTML
// The active window or those that the user chooses, a sheet for each table.
void ExportViewsToExcel(TViewManager &views);
void ExportViewToTextFile(TPrimaryForm &view);
