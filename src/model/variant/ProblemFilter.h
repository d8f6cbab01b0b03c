#pragma once

#include <set>

class IniFile;

// Which problems of the data the user doesn't want to hear of.
class ProblemFilter {
public:
    void load(const IniFile &settings);
    void save(IniFile &settings) const;

    bool hides(int family) const; // of a fact variant
    std::set<int> families;       // 0: all that have no switch of their own
    int checks = 0;               // 1, 2, 4: comparisons with another period in families 104, 105 and 8
};
