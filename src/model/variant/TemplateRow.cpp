#include "TemplateRow.h"

#include "VariantLife.h"

#include "base/files/DataFolder.h"

TVyrItem &ensureTemplateRow(TFamily &family, ItemId id, const ItemParams &changes)
{
    constexpr int LastPlace = 10000;
    if (TVyrItem *present = family.FindItem(id))
        return *present;
    const VariantContext &variant = *family.variant();
    const auto newVariant = makeOwned<TProject>();
    newVariant->SetIsCreateNewProject(true);
    newVariant->SetInUse(true);
    newVariant->LoadFromFile(dataFolder(QStringLiteral("Templates")) + u'/'
        + templateFor({.EntType = Activity::toStored(variant.GetEntType()), .IsFact = variant.GetIsFact()}));

    const TVyrItem &pattern = requireRow(*newVariant, id.in(family.GetFamilyNo()));
    ItemParams params;
    pattern.AskParam(params);
    params.order = LastPlace;
    TVyrItem &row = family.addRow(pattern.className(), params);
    row.CreateParam(changes);
    return row;
}
