#pragma once

#include "RtfBody.h"

// A document as an RTF file.
void writeRtf(const IRTFExport &document, const RtfBody::Link &link, ExportProgress &progress, const Sink &sink);

// The same behind what another RTF file holds, with that file's page settings. False: it is no RTF file.
bool appendRtf(const QByteArray &file, const IRTFExport &document, const RtfBody::Link &link, ExportProgress &progress,
    const Sink &sink);

// One of the two, to a file that may be there already. Throws ERTFException: then the old one still is.
void saveRtf(const QString &file, bool append, const IRTFExport &document, ExportProgress &progress);
