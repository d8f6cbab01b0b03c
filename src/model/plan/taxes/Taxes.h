#pragma once

#include "BudgetShares.h"
#include "PaymentShares.h"

#include "base/Activity.h"
#include "model/names/RowKey.h"

// What plans know of a tax. All of them stand in data/taxes.inc.
struct Tax {
    RowKey row; // its family and group tell where it is charged: among the costs, the other expenses or on profit
    const char16_t *name;
    std::optional<BudgetShares> shares; // of the three budgets; none: it is a part of another tax
    std::optional<PaymentPreset> terms; // the usual ones; none: it is paid in the period in which it is charged
    EcoSet flags = {}; // besides those of every tax in its place
    RowKey base = {}; // what it is charged on; none: that is entered, or worked out by a rule of its own
    ItemId parent = {};
    unsigned activities = Activities::All;
    const char *rowClass = nullptr; // none: the usual one of its place

    bool isCost() const; // its row stands among the costs
    EcoSet allFlags() const;
    bool isPaidBy(const VariantContext &plan) const;
};

std::span<const Tax> allTaxes();
const Tax *findTax(ItemId row); // none for a tax of the user
int placeInCosts(ItemId tax); // the order of a row; those that are there already stand before it

// Which of a row's figures the law sets.
enum class Lawful {
    Amount, // a rate in per cent, or roubles
    FederalShare, // of the tax, per cent
    TaxedMovables, // whether the tax is due on movable assets, 1 or 0
};

// What the law sets for that year; nothing for a row that it leaves alone.
std::optional<Fixed> lawfulFigure(ItemId row, int year, int activity, Lawful figure = Lawful::Amount);

bool areMovablesTaxed(int year); // machines, vehicles and the like, by the property tax
