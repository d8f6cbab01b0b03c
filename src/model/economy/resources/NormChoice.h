#pragma once

#include <QStringList>

#include <span>

class NormList;
class TVyrItem;

// The user's word on whether a product uses a resource.
struct NormChoice {
    TVyrItem *product;
    bool chosen;
};

QStringList productsWithLostNorms(const NormList &norms, std::span<const NormChoice> choices); // their names

// A product that is chosen gets a blank norm unless it has one; the others lose theirs.
void applyNormChoices(NormList &norms, std::span<const NormChoice> choices);
