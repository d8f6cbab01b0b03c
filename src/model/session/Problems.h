#pragma once

class TProject;

int GetProblemCount(const TProject &project); // errors and warnings of its data, without those that the user has hidden
