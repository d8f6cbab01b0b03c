#pragma once

class TFamily;

// Brings the costs of a plan of trade into their present shape, once they are read and before they are parsed.
void convertOldPlanOfTrade(TFamily &costs);
