#pragma once

#include "model/variant/ProjectDescription.h"

// Short texts that describe a variant in lists.
namespace VariantText {

QString kind(const TProjectDescription &variant); // Факт
QString periods(const TProjectDescription &variant); // 1-й кв. 2012 г. - 4-й кв. 2013 г.

} // namespace VariantText
