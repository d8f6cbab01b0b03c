#include "docexport/ExportRun.h"

#include "writers/DocxFile.h"
#include "writers/TargetFile.h"

// The library of DOCX documents: its entry point; all else in it is hidden.

std::int32_t GetRTFExport(const TRTFExportParams *params, Ref<IRTFExport> *document)
{
    static const DocumentFormat docx{
        .className = QStringLiteral("TDocxExport"),
        .extension = QStringLiteral("docx"),
        .filter = QStringLiteral("DocX файлы (*.docx)"),
        .columnsPerLandscapePart = 5,
        .pictureSize = {630, 370},
        .progressFrom = 1,
        .hasContents = true,
        .canAppend = false,
        .write =
            [](const QString &file, bool, const IRTFExport &filled, ExportProgress &progress) {
                replaceDocument(file, [&](const Sink &sink) { writeDocx(filled, progress, sink); });
            },
    };
    return createDocument(docx, params, document);
}
