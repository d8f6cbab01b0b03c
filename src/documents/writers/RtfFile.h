#pragma once

#include "RtfBody.h"

#include <optional>

// A document as an RTF file.
QByteArray rtfFile(const IRTFExport &document, const RtfBody::Link &link, ExportProgress &progress);

// The same behind what another RTF file holds, with that file's page settings. Nothing: it is no RTF file.
std::optional<QByteArray> rtfAppended(const QByteArray &file, const IRTFExport &document, const RtfBody::Link &link, ExportProgress &progress);
