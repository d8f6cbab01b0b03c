#pragma once

#include <vector>

class TProject;
class VariantContext;

// The class names of the families that this kind of variant has.
std::vector<const char *> familiesOf(const VariantContext &variant);

void VyrCreateFamilies(TProject &project); // those of its kind that it lacks
void VyrDropExtraFamilies(TProject &project); // all others
