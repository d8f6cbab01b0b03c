#pragma once

#include "base/files/TagReader.h"
#include "base/files/TagWriter.h"

// Texts in stored records: each has its bytes, and zeros behind the text.
namespace FixedText {

void write(TagWriter &writer, const QString &text,
    int size); // cut, so that a zero ends it; throws Error for a character outside code page 1251
QString read(TagReader &reader, int size);

} // namespace FixedText
