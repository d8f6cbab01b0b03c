#pragma once

class VariantContext;

// Reports of flows count from the start of the year. If a variant starts inside one, period 0 is the report of the
// months before it. It is shown, and counts, only if the enterprise was at work then: else the first period begins
// anew, whatever period 0 holds.

int firstReport(const VariantContext &variant); // 0 or 1
bool startsYear(const VariantContext &variant, int period); // its reports go on from no earlier one
