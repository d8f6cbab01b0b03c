#pragma once

#include "tests/model/Books.h"

// A small enterprise in the quarters of 2004, and its whole file as an older version of the program wrote it.
struct OldEnterprise {
    static constexpr double Cash = 900, Revenue = 500, Overheads = 70, RefinancingRate = 3; // in every period

    int activity; // as files store it
    bool isFact;
    int version;

    std::unique_ptr<Books> books() const; // entered today
    QByteArray file(const TProject &entered) const;
};

std::vector<OldEnterprise> oldEnterprises(int version); // one of each kind
std::string nameOf(const OldEnterprise &enterprise);
