#pragma once

#include <compare>
#include <cstdint>

struct RowKey;

// Identifies a row within its family.
struct ItemId {
    std::int16_t group = 0, ident = 0;

    static constexpr ItemId of(int group, int ident) { return {std::int16_t(group), std::int16_t(ident)}; }
    constexpr RowKey in(int family) const;
    constexpr auto operator<=>(const ItemId &) const = default;
    constexpr std::uint32_t packed() const { return std::uint32_t(std::uint16_t(group)) << 16 | std::uint16_t(ident); }
};

// Identifies a row within a variant. It also serves wherever an ItemId is wanted.
struct RowKey {
    int family = 0, group = 0, ident = 0;

    constexpr ItemId id() const { return ItemId::of(group, ident); }
    constexpr operator ItemId() const { return id(); }
    constexpr RowKey in(int otherFamily) const { return {otherFamily, group, ident}; }
    constexpr explicit operator bool() const { return group != 0 || ident != 0; }
    constexpr bool operator==(const RowKey &) const = default;
};

constexpr RowKey ItemId::in(int family) const { return {family, group, ident}; }

// Rows that the user adds are numbered from here on; standard rows lie below.
inline constexpr int FirstUserRowIdent = 256;
