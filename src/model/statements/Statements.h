#pragma once

void registerStatements(); // families and rows of all statements

int GroupToFamilyID(int group); // the statement whose rows stand in that group; 0: none
