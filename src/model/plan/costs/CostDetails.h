#pragma once

class TFamily;

// Runs the cost price of an evaluated plan once more, and gives every product its ProductCost of each period.
void workOutProductCosts(const TFamily &costs);
