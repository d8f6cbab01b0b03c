#pragma once

#include <QString>

#include <span>

// The currencies and units in which variants keep their money. No guide of exchange rates is installed.
namespace Currency {

enum Code : int { Rouble = 810, Pound = 826 }; // ISO 4217

struct Entry {
    int code;
    const char16_t *name, *shortName;
    const char16_t *usualName; // shown in lists
    bool isPast = false; // obsolete: not offered for new variants
};
std::span<const Entry> list(); // the national one first
const Entry &byCode(int code); // an unknown code is the national currency

struct Scale {
    int id; // power of ten
    double value;
    const char16_t *name, *prefix;
};
std::span<const Scale> scales();

QString moneyUnit(int code, double scale); // тыс. руб.
constexpr double rate(int /*from*/, int /*to*/) { return 1; } // so another money unit changes no amount

int IsoCurrencyFromOldId(int id, int version); // converts the currency number of an old file

} // namespace Currency

// The unit in which an agreement or a counterparty is entered and shown. Amounts are kept in whole units all the same.
struct MoneyUnit {
    int currency = Currency::Rouble;
    double scale = 1;

    QString caption() const { return Currency::moneyUnit(currency, scale); }
    bool operator==(const MoneyUnit &) const = default;
};
