#pragma once

#include "RtfBody.h"

// A document as an RTF file.
void writeRtf(const IRTFExport &document, const RtfBody::Link &link, ExportProgress &progress, const Sink &sink);

// The same behind what another RTF file holds, with that file's page settings. False: it is no RTF file.
bool appendRtf(const QByteArray &file, const IRTFExport &document, const RtfBody::Link &link, ExportProgress &progress,
    const Sink &sink);

// Writes or appends to a file. Throws ERTFException and leaves the old file intact.
void saveRtf(const QString &file, bool append, const IRTFExport &document, ExportProgress &progress);
