#pragma once

#include <vector>

class VariantContext;

// The class names of the families that this kind of variant has.
std::vector<const char *> familiesOf(const VariantContext &variant);
