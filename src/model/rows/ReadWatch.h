#pragma once

class TVyrItem;

// In checked builds rows report every value that is read or stored, so that an evaluation can be compared with what it
// is said to depend on.
class ReadWatch {
public:
    static constexpr int AnyPeriod = -1;

    virtual ~ReadWatch() = default;
    virtual void noteRead(const TVyrItem &row, int period, int column) = 0;
    virtual void noteStore(const TVyrItem &row) = 0;

    static void read([[maybe_unused]] const TVyrItem &row, [[maybe_unused]] int period, [[maybe_unused]] int column)
    {
#ifdef TARVIK_CHECKED
        if (current)
            current->noteRead(row, period, column);
#endif
    }
    static void stored([[maybe_unused]] const TVyrItem &row)
    {
#ifdef TARVIK_CHECKED
        if (current)
            current->noteStore(row);
#endif
    }
    static inline ReadWatch *current = nullptr;
};
