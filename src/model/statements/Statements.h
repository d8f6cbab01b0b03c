#pragma once

class TFamily;

void registerStatements(); // families and rows of all statements

int GroupToFamilyID(int group); // the statement whose rows stand in that group; 0: none

bool hasEntries(const TFamily &statement, int period, int column = 0); // else it is still to be filled in
