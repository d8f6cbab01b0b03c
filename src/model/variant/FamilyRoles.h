#pragma once

#include "model/objects/Family.h"

// Which values go from one variant into another, and which rows of the user's stand for each other there.
struct JoinRecord {
    std::vector<QDate> dates;
    struct Pair { int ident; ItemId target; };
    std::vector<Pair> rows = {};
};

// A family whose data can go into that of a variant which unites several.
class JoiningFamily {
public:
    virtual ~JoiningFamily() = default;
    virtual void JoinTo(TFamily &target, const JoinRecord &what) = 0;
};

// A family that holds dates, which move with the variant.
class DatedFamily {
public:
    virtual ~DatedFamily() = default;
    virtual void ShiftByMonths(int months) = 0;
};
