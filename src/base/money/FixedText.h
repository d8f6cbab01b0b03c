#pragma once

#include "base/files/TagReader.h"
#include "base/files/TagWriter.h"

// Texts in fixed-width fields of stored records, padded with zeros.
namespace FixedText {

// Cut, so that a zero ends it; throws Error for a character outside code page 1251.
void write(TagWriter &writer, const QString &text, int size);
QString read(TagReader &reader, int size);

} // namespace FixedText
