#include "UserRows.h"

#include "model/names/StatementRows.h"
#include "model/statements/FinLocalInFamily.h"

namespace {

TFinLocalInFamily &familyOf(const TFinLocalInpItem &row) { return static_cast<TFinLocalInFamily &>(*row.GetFamily()); }

TFinLocalInpItem *twinOf(const TFinLocalInpItem &parent)
{
    using namespace ReportLine;
    if (parent.id() == key(Revenue).id())
        return familyOf(parent).inputRow(CostOfSales);
    return parent.id() == key(CostOfSales).id() ? familyOf(parent).inputRow(Revenue) : nullptr;
}

TFinLocalInpItem *childNamed(const TFinLocalInpItem *parent, const QString &name)
{
    for (TVyrItem *branch : parent ? parent->branches() : std::span<TVyrItem *const>()) {
        auto *row = static_cast<TFinLocalInpItem *>(branch);
        if (row->GetName() == name)
            return row;
    }
    return nullptr;
}

TFinLocalInpItem &add(TFinLocalInpItem &parent, const QString &name)
{
    auto &templates = static_cast<TFinGlobalInpFamily &>(*parent.variant()->family(TFinGlobalInpFamily::Number));
    return familyOf(parent).AddUserRow(parent, templates.GetNewGlobalUserInpItem(parent.master(), name));
}

} // namespace

TFinLocalInpItem &addUserRow(TFinLocalInpItem &parent, const QString &name)
{
    if (TFinLocalInpItem *twin = twinOf(parent); twin && !childNamed(twin, name))
        add(*twin, name);
    TFinLocalInpItem *present = childNamed(&parent, name);
    return present ? *present : add(parent, name);
}

void renameUserRow(TFinLocalInpItem &row, const QString &name)
{
    const TFinLocalInpItem *twinParent = twinOf(*row.parentRow());
    if (TFinLocalInpItem *twin = childNamed(twinParent, row.GetName()); twin && !childNamed(twinParent, name))
        familyOf(row).RenameUserRow(*twin, name);
    familyOf(row).RenameUserRow(row, name);
}

TFinLocalInpItem *twinRowOf(const TFinLocalInpItem &row) { return childNamed(twinOf(*row.parentRow()), row.GetName()); }

void deleteUserRow(TFinLocalInpItem &row, DeletedData answer)
{
    if (TFinLocalInpItem *twin = twinRowOf(row))
        familyOf(row).RemoveUserRow(*twin, answer);
    familyOf(row).RemoveUserRow(row, answer);
}
