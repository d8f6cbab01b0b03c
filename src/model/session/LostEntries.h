#pragma once

#include "model/variant/Project.h"

// The periods of which a variant would lose entries if it had those of other characteristics. What it would have there
// again, once it was changed back, isn't lost: the program has filled that in.
std::vector<int> periodsLostWith(const ProjectCreateStruct &others, TProject &variant, const QString &templateName);
