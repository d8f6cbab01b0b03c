#pragma once

#include "Output.h"

#include "documents/IRTFExport.h"

// A document as one HTML page in code page 1251, pictures included. Tables are not split.
void writeHtml(const IRTFExport &document, const Sink &sink);
