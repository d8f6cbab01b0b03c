#pragma once

#include "Output.h"

#include "documents/ExportProgress.h"

#include "documents/IRTFExport.h"

// A document as an Office Open XML package.
void writeDocx(const IRTFExport &document, ExportProgress &progress, const Sink &sink); // throws ERTFException
