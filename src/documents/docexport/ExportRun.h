#pragma once

#include "documents/ExportProgress.h"
#include "documents/WriterLibrary.h"

#include <QSize>

#include <optional>

// What distinguishes one writer library from another.
struct DocumentFormat {
    QString className; // of its documents, for messages
    QString extension, filter; // "docx", "DocX файлы (*.docx)"
    int columnsPerLandscapePart;
    QSize pictureSize; // of a new picture, in points; 0: as wide as the text
    int progressFrom; // the progress is shown from this many sections on
    bool hasContents; // it can have a table of contents
    bool canAppend;
    // When it throws, the old file is still there.
    void (*write)(const QString &file, bool append, const IRTFExport &, ExportProgress &);
};

// The body of GetRTFExport.
std::int32_t createDocument(const DocumentFormat &format, const TRTFExportParams *params, Ref<IRTFExport> *document);

// Writes a document: chooses the file, asks before it overwrites one, writes, opens the result. Every failure is shown
// to the user.
class ExportRun {
public:
    ExportRun(const DocumentFormat &format, const TRTFExportParams &params, const IRTFExport &document);

    IRTFExport::Result run();

private:
    enum Mode { Overwrite, Append };

    QString chooseFile() const;
    std::optional<Mode> chooseMode(TRTFExportFile::Mode wanted) const;
    bool isHtml() const;
    void write(Mode mode) const;
    void writeOwnFormat(Mode mode) const;
    void writeHtml() const;
    void open() const;

    const DocumentFormat &m_format;
    const TRTFExportParams &m_params;
    const IRTFExport &m_document;
    QString m_file;
};
