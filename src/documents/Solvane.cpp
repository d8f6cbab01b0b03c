#include "docexport/ExportRun.h"

#include "writers/RtfFile.h"

// The library of RTF documents: its entry point; all else in it is hidden.

std::int32_t GetRTFExport(const TRTFExportParams *params, Ref<IRTFExport> *document)
{
    static const DocumentFormat rtf{
        .className = QStringLiteral("TRTFExport"),
        .extension = QStringLiteral("rtf"),
        .filter = QStringLiteral("RTF файлы (*.rtf)"),
        .columnsPerLandscapePart = 9,
        .pictureSize = {0, 0},
        .progressFrom = 3,
        .hasContents = false,
        .canAppend = true,
        .write = saveRtf,
    };
    return createDocument(rtf, params, document);
}
