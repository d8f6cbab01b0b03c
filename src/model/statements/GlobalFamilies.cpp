#include "GlobalFamilies.h"

#include "model/objects/ClassRegistry.h"

std::span<const TGlbRowsFamily::Kind> TGlbRowsFamily::kinds()
{
    static constexpr Kind kinds[] = {
        {"TGlbProfitFamily", 10024},
        {"TGlbOtherOperationFamily", 10031},
        {"TGlbCrdReturnFamily", 10032},
        {"TGlbUseProfitFamily", 10034},
    };
    return kinds;
}

void registerGlobalFamilies()
{
    for (const TGlbRowsFamily::Kind &kind : TGlbRowsFamily::kinds())
        ClassRegistry::add(kind.className, [&kind] { return Owned<TStreamable>(makeOwned<TGlbRowsFamily>(kind)); });
}
