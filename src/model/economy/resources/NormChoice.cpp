#include "NormChoice.h"

#include "NormList.h"

void applyNormChoices(NormList &norms, std::span<const NormChoice> choices)
{
    for (const auto [product, chosen] : choices) {
        if (chosen)
            norms.ensure(*product);
        else if (const Norm *dropped = norms.find(*product))
            norms.remove(*dropped);
    }
}
