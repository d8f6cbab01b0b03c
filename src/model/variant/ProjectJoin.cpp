#include "Project.h"
#include "VariantHost.h"

// A consolidated variant takes its periods from several others.

bool TProject::JoinData(const TProject &target, JoinCheck check) const
{
    if (!isFact)
        return false;
    const TFamily *const costs = family(Family::FactCosts), *const united = target.family(Family::FactCosts);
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
    const auto passOn = [&](const TVyrItem &row) {
        for (int period : PeriodRange{0, row.lastPeriod()}) {
            if (what.receive && std::ranges::count(what.dates, m_periods.GetDate(period)) > 0)
                what.receive(row, period);
        }
    };
    for (int number : {Family::Balance, Family::Report}) {
        if (const TFamily *statement = family(number))
            std::ranges::for_each(statement->displayOrder(), [&](const TVyrItem *row) { passOn(*row); });
    }
}

void TProject::AddProjectListEntry(JoinedVariant entry)
{
    if (!IsUnion())
        throw EDataObjError(QStringLiteral("Вариант не является объединением вариантов"));
    m_joinedVariants.push_back(std::move(entry));
}
