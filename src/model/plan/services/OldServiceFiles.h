#pragma once

#include <QString>

class TFamily;

// Older plans of services knew neither stocks nor norms of their materials, and kept them under another number.

void registerOldServiceRows();
QString classOfOldServiceCost(const TFamily &costs, const QString &stored); // the class that can read such a row
void convertOldPlanOfServices(TFamily &costs); // once they are read, and before they are parsed
