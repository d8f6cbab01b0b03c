#pragma once

#include <QString>

#include <array>
#include <bit>
#include <climits>
#include <cstdint>

// One counterparty of a variant.
struct TPartnerRecord {
    // Bits of Status: the roles 1 to 5, and marks.
    enum Bit { Buyer = 1, ResourceSupplier, AssetSupplier, ServiceSupplier, Debtor, Removed, Renamed, Added = 9 };
    static constexpr int OthersID = 0; // the entry for all unlisted counterparties

    int ID = INT_MIN;
    QString Name = {}, INN = {}, OKPO = {};
    std::uint16_t Status = 0;
    int CreateValue = 0; // for the program's use
    std::array<int, 5> UseCount = {}; // rows of the variant that use it, by role; known while the variant is open
    int GeneralID = 0;

    bool hasStatus(int bit) const { return Status >> bit & 1; }
    int roleCount() const
    {
        constexpr int Roles =
            1 << Buyer | 1 << ResourceSupplier | 1 << AssetSupplier | 1 << ServiceSupplier | 1 << Debtor;
        return std::popcount(unsigned(Status & Roles));
    }
    bool hasRole() const { return roleCount() > 0; }
    void SetStatusBit(int bit, bool on) { Status = std::uint16_t(on ? Status | 1 << bit : Status & ~(1 << bit)); }
    int useCount(int role) const { return UseCount[std::size_t(role - 1)]; }
    int UseCountTotal() const { return UseCount[0] + UseCount[1] + UseCount[2] + UseCount[3] + UseCount[4]; }
};

// A counterparty before it belongs to a variant.
struct TOrgInfo {
    int ID = -1;
    QString Alias = {}, INN = {}, OKPO = {};
};
