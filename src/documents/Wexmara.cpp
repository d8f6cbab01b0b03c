#include "docexport/ExportRun.h"

#include "writers/DocxFile.h"

// The library of DOCX documents: its entry point; all else in it is hidden.

std::int32_t GetRTFExport(const TRTFExportParams *params, Ref<IRTFExport> *document)
{
    static const DocumentFormat docx{
        .extension = QStringLiteral("docx"),
        .filter = QStringLiteral("DocX файлы (*.docx)"),
        .columnsPerLandscapePart = 5,
        .progressFrom = 1,
        .hasContents = true,
        .write = [](const IRTFExport &filled, const RtfBody::Link &, ExportProgress &progress, const Sink &sink) { writeDocx(filled, progress, sink); },
        .append = nullptr,
    };
    return createDocument(docx, params, document);
}
