#pragma once

#include <QtGlobal>

#include <cstdint>
#include <numeric>
#include <vector>

// Of random tests: TARVIK_SEEDS=600 tries that many, TARVIK_FIRST_SEED=17 from there.
inline std::vector<std::uint32_t> seeds(int usualCount)
{
    const int wanted = qEnvironmentVariableIntValue("TARVIK_SEEDS");
    std::vector<std::uint32_t> all(std::size_t(wanted > 0 ? wanted : usualCount));
    std::iota(all.begin(), all.end(), qEnvironmentVariableIntValue("TARVIK_FIRST_SEED"));
    return all;
}
