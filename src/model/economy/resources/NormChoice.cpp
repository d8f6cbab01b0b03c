#include "NormChoice.h"

#include "NormList.h"

QStringList productsWithLostNorms(const NormList &norms, std::span<const NormChoice> choices)
{
    QStringList names;
    for (const auto [product, chosen] : choices) {
        if (const Norm *norm = chosen ? nullptr : norms.find(*product); norm && norm->hasEntries())
            names << product->GetName();
    }
    return names;
}

void applyNormChoices(NormList &norms, std::span<const NormChoice> choices)
{
    for (const auto [product, chosen] : choices) {
        if (chosen)
            norms.ensure(*product);
        else if (const Norm *dropped = norms.find(*product))
            norms.remove(*dropped);
    }
}
