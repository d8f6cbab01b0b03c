#pragma once

#include "PartnerList.h"

#include <vector>

class QWidget;

// Records passed between the program and the counterparty directory, the library Brennik.

struct TSelectCustomers {
    int EntNum = -1; // negative: there is no variant
    QString EntName = {};
    int VarNum = -1;
    int EntType = 0; // activity, which decides how the roles are called
    TPartnersList *PartnerList = nullptr; // the variant's own
};

struct TSelectCustomersForItem : TSelectCustomers {
    enum { DebtsToEnterprise = 24, DebtsOfEnterprise = 48 };

    int ItemGroup = 0; // of the row that counterparties are chosen for
    QString ItemName = {};
    int ItemEntType = 0;
    int ListRole = TPartnerRecord::Buyer; // whom to offer

    int role() const { return ListRole & 0x7F; } // the caller may use the higher bits
};

// One counterparty of a row.
struct TPartnerSelRec {
    static constexpr int LongestName = 80;

    int LinkID = -1; // set by the caller; -1: newly chosen
    int PartnerID = 0;
    QString PartnerName = {};
};
using RecordList = std::vector<TPartnerSelRec>;
