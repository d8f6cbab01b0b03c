#include "OrgInfo.h"

std::unique_ptr<OrgInfo> CreateOrgInfo() { return nullptr; }

TProjectDescription describedForForms(TProjectDescription variant, OrgInfo *source)
{
    if (!source || !variant.entNum)
        return variant;
    source->OrgInfoSelectEnterprise(*variant.entNum);
    if (variant.varNum)
        source->OrgInfoSelectVariant(*variant.varNum);
    const auto take = [](QString &own, const QString &known) { own = known.isEmpty() ? own : known; };
    const auto takeCode = [](int &own, const QString &known) { own = known.isEmpty() ? own : known.toInt(); };
    take(variant.entName, source->OrgInfoGetName());
    take(variant.inn, source->OrgInfoGetINN());
    take(variant.okpo, source->OrgInfoGetOKPO());
    take(variant.okved, source->OrgInfoGetOKVED());
    takeCode(variant.okfs, source->OrgInfoGetOwnershipCode());
    takeCode(variant.okopf, source->OrgInfoGetLegalFormCode());
    return variant;
}
