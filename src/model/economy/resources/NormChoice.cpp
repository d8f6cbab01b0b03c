#include "NormChoice.h"

#include "NormList.h"

namespace {

bool holdsValues(const Norm &norm)
{
    for (int period = 0; period <= norm.product().lastPeriod(); ++period) {
        if (norm.norm[period] != 0 || norm.consumed[period] != 0)
            return true;
    }
    return norm.openingInProgress.value_or(0) != 0;
}

} // namespace

QStringList productsWithLostNorms(const NormList &norms, std::span<const NormChoice> choices)
{
    QStringList names;
    for (const auto [product, chosen] : choices) {
        if (const Norm *norm = chosen ? nullptr : norms.find(*product); norm && holdsValues(*norm))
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
