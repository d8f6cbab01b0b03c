#pragma once

#include <array>

// How the analysis programs should look at a variant. Not saved.
struct AnalysisSettings {
    enum Basis { Nothing, FirstShown, Previous, Backwards, Period }; // what values are compared with
    enum Values { PerPeriod, PerYear, SinceYearBegan, Average };
    static constexpr int OnOneDate = 2; // of inDynamics: there is no second period to compare with

    int type = 0;
    Basis basis = Nothing;
    int basicPeriod = 0;
    int basePeriod = 1; // of economic comparisons
    int perPeriod = 0; // one of Values
    int inDynamics = 0;
    int calcMethod = 0, hideTables = 0, extra = 0;
    std::array<int, 4> pairs = {-1, -1, -1, -1};

    int GetFinAnalysisType() const { return m_kind; }
    void SetFinAnalysisType(int kind) // 0 to 6
    {
        constexpr struct {
            int type;
            Basis basis;
        } kinds[] = {{0, Nothing}, {3, FirstShown}, {2, FirstShown}, {3, Previous}, {2, Previous}, {1, FirstShown},
            {1, Previous}};
        if (kind == m_kind || kind < 0 || kind > 6)
            return;
        m_kind = kind;
        type = kinds[kind].type, basis = kinds[kind].basis;
    }

    // The base period of comparisons; a negative number counts back from each period.
    int GetBasicDataIdx(int firstShown) const
    {
        switch (type == 0 ? Nothing : basis) {
        case FirstShown: return firstShown;
        case Previous: return -1;
        case Backwards: return -basicPeriod;
        case Period: return basicPeriod;
        default: return 0;
        }
    }

private:
    int m_kind = 0;
};
