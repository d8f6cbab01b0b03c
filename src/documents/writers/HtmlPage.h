#pragma once

#include "documents/IRTFExport.h"

// A document as one HTML page in code page 1251, pictures included. Tables are not split.
QByteArray htmlPage(const IRTFExport &document);
