#pragma once

class TFamily;

// Gives the cost rows of an older file of a production plan the classes and flags that they have now.
void convertOldPlanOfCosts(TFamily &costs);
