#pragma once

// Makes the material rows of plans known by their class names.
void registerPlanMaterials();
