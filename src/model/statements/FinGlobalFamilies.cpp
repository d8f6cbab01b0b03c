#include "FinGlobalFamilies.h"

#include "model/rows/EcoLetters.h"

#include <limits>
#include <unordered_set>

void TFinGlobalFamily::LoadTailFromStream(TagReader &reader)
{
    TGlbFamily::LoadTailFromStream(reader);
    Parse();
}

namespace {

// Follows the totals of one edition down to their parts.
class CircleSearch {
public:
    CircleSearch(const TFamily &family, int edition) : m_family(family), m_edition(edition) { }

    bool startsAt(const TVyrItem *item)
    {
        if (!item || m_cleared.contains(item))
            return false;
        if (!m_onPath.insert(item).second)
            return true;
        const auto &row = static_cast<const TFinGlobalInpItem &>(*item);
        bool found = std::any_of(
            row.branches().begin(), row.branches().end(), [this](const TVyrItem *part) { return startsAt(part); });
        if (const int rest = row.GetRestIdent(m_edition))
            found = found || startsAt(m_family.FindItem(ItemId::of(row.GetGroupNo(), rest)));
        for (const Formula::Operand &operand : row.GetFormula(m_edition).operands()) {
            if (operand.family < 0 && operand.group < 0)
                found = found || startsAt(m_family.FindItem(ItemId::of(row.GetGroupNo(), operand.ident)));
        }
        m_cleared.insert(item);
        return found;
    }

private:
    const TFamily &m_family;
    const int m_edition;
    std::unordered_set<const TVyrItem *> m_onPath, m_cleared;
};

} // namespace

void TFinGlobalInpFamily::LoadTailFromStream(TagReader &reader)
{
    TFinGlobalFamily::LoadTailFromStream(reader);
    for (int edition = 0; edition < FormEdition::Count; ++edition) {
        CircleSearch search(*this, edition);
        for (const TVyrItem *row : rows()) {
            if (search.startsAt(row))
                throw EReadError();
        }
    }
}

TFinGlobalInpItem &TFinGlobalInpFamily::GetNewGlobalUserInpItem(TFinGlobalInpItem &parent, const QString &name)
{
    for (TVyrItem *branch : parent.branches()) {
        auto &sibling = static_cast<TFinGlobalInpItem &>(*branch);
        if (sibling.GetItemName(FormEdition::Form2000) == name)
            return sibling;
    }
    int ident = TFinGlobalInpItem::FirstUserIdent;
    while (FindItem(ItemId::of(parent.GetGroupNo(), ident))) {
        if (++ident > TFinGlobalInpItem::LastUserIdent)
            throw EDataObjError(QStringLiteral("В группе нет свободных номеров"));
    }
    auto &row = static_cast<TFinGlobalInpItem &>(CreateObjectByClassName(QStringLiteral("TFinGlobalUserInpItem")));
    row.setId(ItemId::of(parent.GetGroupNo(), ident));
    row.SetItemName(FormEdition::Form2000, name);
    row.SetOrderNo(FormEdition::Form2000, std::numeric_limits<int>::max()); // each variant has its own order of them
    row.SetItemLevel(FormEdition::Form2000, parent.GetItemLevel(FormEdition::Form2000) + 1);
    for (int edition : {FormEdition::Form2000, FormEdition::Form2004})
        row.SetItemFlags(edition, FinFlagsFromLetters(u"E"));
    row.SetParent(&parent);
    return row;
}
