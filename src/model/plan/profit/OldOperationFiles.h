#pragma once

class TFamily;

// Gives the other income and expenses of an older file the rows of today. Before they are linked to a tree.
void convertOldOperations(TFamily &operations);
