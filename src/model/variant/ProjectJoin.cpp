#include "Project.h"
#include "VariantHost.h"

#include "model/fact/FactCostFamilies.h"
#include "model/statements/FinLocalInFamily.h"

// A consolidated variant takes its periods from several others.

bool TProject::JoinData(const TProject &target, JoinCheck check) const
{
    if (!isFact)
        return false;
    const auto *costs = dynamic_cast<const TFactExpensesFamily *>(family(Family::FactCosts));
    const TFamily *united = target.family(Family::FactCosts);
    return !costs || !united || !knowsNorms() || costs->CanJoinInto(*united, m_host->shell(), check);
}

void TProject::JoinTo(TProject &target, const JoinRecord &what) const
{
    if (&target == this)
        return;
    for (const TFamily *family : m_families) { // first, so that the target is not left half joined
        if (family->CanJoin() && !target.familyLike(*family))
            throw EDataObjError(QStringLiteral("Не совпадают типы семейства источника и приемника"));
    }
    target.command([&] {
        target.bulk([&] {
            for (const TFamily *family : m_families) {
                if (TFamily *same = target.familyLike(*family))
                    family->JoinTo(*same, what);
            }
        });
        for (const TFamily *family : target.families())
            target.familyReshaped(family->GetFamilyNo());
        target.SetDataChanged(true);
    });
}

void TProject::JoinTo(const JoinRecord &what) const
{
    for (int number : {Family::Balance, Family::Report}) {
        if (const auto *entered = dynamic_cast<const TFinLocalInFamily *>(family(number)))
            entered->JoinTo(what);
    }
}

void TProject::AddProjectListEntry(JoinedVariant entry)
{
    if (!IsUnion())
        throw EDataObjError(QStringLiteral("Вариант не является объединением вариантов"));
    m_joinedVariants.push_back(std::move(entry));
}
