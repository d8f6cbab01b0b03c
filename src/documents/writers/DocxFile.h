#pragma once

#include "documents/ExportProgress.h"

#include "documents/IRTFExport.h"

// A document as an Office Open XML package.
QByteArray docxFile(const IRTFExport &document, ExportProgress &progress); // throws ERTFException
