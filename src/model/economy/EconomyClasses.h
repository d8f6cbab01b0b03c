#pragma once

// Makes the rows and families that facts and plans share known by their class names.
void registerEconomyClasses();
