#pragma once

#include "base/libraries/OrgInfoRec.h"

class TagReader;
class TagWriter;

// The details of an enterprise as variant files keep them: texts in fields of fixed width.
namespace OrgRecord {

TOrgExtInfo read(TagReader &reader);
void write(TagWriter &writer, const TOrgExtInfo &info); // cuts what is longer than its field

} // namespace OrgRecord
