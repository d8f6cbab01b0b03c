#pragma once

// A family that holds dates, which move with the variant.
class DatedFamily {
public:
    virtual ~DatedFamily() = default;
    virtual void ShiftByMonths(int months) = 0;
};
