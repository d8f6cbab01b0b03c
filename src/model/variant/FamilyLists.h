#pragma once

#include <vector>

class VariantContext;

// The families that a variant of its kind has, by class name. A family joins here when its class is built.
std::vector<const char *> familiesOf(const VariantContext &variant);
