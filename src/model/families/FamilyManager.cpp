#include "FamilyManager.h"

TGlbFamily *TFamilyManager::family(int number) const
{
    for (const auto &child : children()) {
        auto *family = static_cast<TGlbFamily *>(child.get());
        if (family->GetFamilyNo() == number)
            return family;
    }
    return nullptr;
}

TVyrItem *TFamilyManager::SearchObject(int number, int group, int ident) const
{
    const TGlbFamily *found = family(number);
    return found ? found->FindItem(ItemId::of(group, ident)) : nullptr;
}

int TFamilyManager::GetItemCount() const
{
    int count = 0;
    for (const auto &child : children())
        count += std::max(static_cast<const TGlbFamily &>(*child).Count(), 1);
    return count;
}

void TFamilyManager::childJoined(TVyrObject &)
{
    if (onFamilyJoined)
        onFamilyJoined();
}
