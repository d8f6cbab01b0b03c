#include "GlobalFamilies.h"

#include "model/objects/ClassRegistry.h"

std::span<const TGlbRowsFamily::Kind> TGlbRowsFamily::kinds()
{
    static constexpr Kind kinds[] = {
        {"TGlbInpBudgetFamily", Family::globalOf(Family::Budget)},
        {"TGlbTaxesFamily", Family::globalOf(Family::Taxes)},
        {"TGlbProfitFamily", Family::globalOf(Family::Profit)},
        {"TGlbOtherOperationFamily", Family::globalOf(Family::OtherCashFlows)},
        {"TGlbCrdReturnFamily", Family::globalOf(Family::OpeningDebts)},
        {"TGlbUseProfitFamily", Family::globalOf(Family::ProfitUse)},
    };
    return kinds;
}

void registerGlobalFamilies()
{
    for (const TGlbRowsFamily::Kind &kind : TGlbRowsFamily::kinds())
        ClassRegistry::add(kind.className, [&kind] { return Owned<TStreamable>(makeOwned<TGlbRowsFamily>(kind)); });
}
