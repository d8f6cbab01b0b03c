#pragma once

#include <gtest/gtest.h>

class TProject;

// The forecast balance comes from postings, so its two sides agree whatever they post. This check can fail: it sets
// each line against the rows that keep the same amount in another way, such as the stocks of products and materials
// or the debts of the partners. It holds to the kopeck in every period without an error. Stocks, assets,
// debts and advances are below zero only in a plan that has one.
testing::AssertionResult tiesOut(const TProject &plan);

// While goods or materials are short, what leaves the stock costs what such things were bought for. Own materials never
// cost nothing.
testing::AssertionResult shortagesCostWhatWasPaid(const TProject &plan);

// An opening stock that the first period doesn't add to holds the materials that its norms name.
testing::AssertionResult openingStocksHoldMaterials(const TProject &plan);

// What is made bears all costs without norms, unless the plan reports that there is nothing to share them by.
testing::AssertionResult outputBearsSharedCosts(const TProject &plan);

// One of something in stock is worth what one has cost, whatever was sold or came back.
testing::AssertionResult stocksAreWorthWhatWasPaid(const TProject &plan);

// So over the whole plan, what was paid is what was expensed, or still lies there.
testing::AssertionResult emptyStocksAreWorthNothing(const TProject &plan);

// Overheads go with the work: a product that is neither made nor consumes anything adds none to what is in progress,
// nor to an empty stock.
testing::AssertionResult idleProductsGainNothing(const TProject &plan);

// The oil tax covers the whole output in the plan's own currency, unless a problem tells what is missing.
testing::AssertionResult oilTaxMissesNothing(const TProject &plan);

// What the opening balance sheet has as products, work in progress and animals is what the products hold, unless a
// problem tells the rest.
testing::AssertionResult openingStocksAreHeld(const TProject &plan);
