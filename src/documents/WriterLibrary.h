#pragma once

#include "IRTFExport.h"

#include <cstdint>

class QWidget;

struct TRTFExportFile {
    enum Mode : std::uint8_t { NewFile, Overwrite, Append }; // NewFile: the user is asked if there is one after all

    QString FileName = {}; // its extension decides: .docx (Wexmara), .rtf (Solvane), .htm (both)
    Mode WriteMode = NewFile;
};

struct TRTFExportParams {
    QWidget *HostWnd = nullptr; // owner of the library's windows; its title becomes the document's caption
    QString SettingsFile = {}; // section EXPORT keeps the folders of the library's own file dialog
    TRTFExportFile File = {}; // without a name the library asks for one
};

extern "C" {
// Export of Wexmara and Solvane: an empty document. Answers 0, or 1 when there is none.
Q_DECL_EXPORT std::int32_t GetRTFExport(const TRTFExportParams *params, Ref<IRTFExport> *document);

// Export of Zomara: writes a filled document. Answers 0, E_UNEXPECTED (nothing to write, or a fault in writing)
// or E_FAIL (the file can't be written); the old file then stays.
Q_DECL_EXPORT std::int32_t DoHTMLExport(const QString &file, const IRTFExport *document);
}
