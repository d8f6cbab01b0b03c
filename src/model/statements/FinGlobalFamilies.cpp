#include "FinGlobalFamilies.h"

#include "model/objects/EcoLetters.h"

void TFinGlobalFamily::LoadTailFromStream(TagReader &reader)
{
    TGlbFamily::LoadTailFromStream(reader);
    Parse();
}

TFinGlobalInpItem &TFinGlobalInpFamily::GetNewGlobalUserInpItem(TFinGlobalInpItem &parent, const QString &name)
{
    int order = parent.GetOrderNo(FormEdition::Form2000);
    for (TVyrItem *branch : parent.branches()) {
        auto &sibling = static_cast<TFinGlobalInpItem &>(*branch);
        if (sibling.GetItemName(FormEdition::Form2000) == name)
            return sibling;
        order = std::max(order, sibling.GetOrderNo(FormEdition::Form2000));
    }
    int ident = TFinGlobalInpItem::FirstUserIdent;
    while (FindItem(ItemId::of(parent.GetGroupNo(), ident))) {
        if (++ident > TFinGlobalInpItem::LastUserIdent)
            throw EDataObjError(QStringLiteral("В группе нет свободных номеров"));
    }
    auto &row = static_cast<TFinGlobalInpItem &>(CreateObjectByClassName(QStringLiteral("TFinGlobalUserInpItem")));
    row.setId(ItemId::of(parent.GetGroupNo(), ident));
    row.SetItemName(FormEdition::Form2000, name);
    row.SetOrderNo(FormEdition::Form2000, order + 1);
    row.SetItemLevel(FormEdition::Form2000, parent.GetItemLevel(FormEdition::Form2000) + 1);
    for (int edition : {FormEdition::Form2000, FormEdition::Form2004})
        row.SetItemFlags(edition, FinFlagsFromLetters(u"E"));
    row.SetParent(&parent);
    return row;
}
