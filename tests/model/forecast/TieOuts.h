#pragma once

#include <gtest/gtest.h>

class TProject;

// The forecast balance comes from postings, so its two sides agree whatever they post. This check can fail: it sets
// each line against the rows that keep the same amount in another way, such as the stocks of products and materials
// or the debts of the partners. It holds in every period of a plan without errors, to the kopeck.
testing::AssertionResult tiesOut(const TProject &plan);
