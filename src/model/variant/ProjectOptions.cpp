#include "Project.h"
#include "VariantHost.h"

#include "model/objects/EcoFlag.h"

namespace {

// Entered by norms, for one unit or for the whole output; else as a whole.
bool goesByNorms(const TVyrItem &row)
{
    ItemParams params;
    row.AskParam(params);
    return params.entry == Entry::Unit || params.entry == Entry::Volume;
}

template<class Test> bool anyBranch(const TVyrItem &row, Test test)
{
    return std::any_of(row.branches().begin(), row.branches().end(), [&](const TItemStub *b) {
        const auto &branch = static_cast<const TVyrItem &>(*b);
        return !branch.IsDeleted() && test(branch);
    });
}

} // namespace

bool TProject::sharesCosts() const
{
    return !IsUnion() && (entType == Activity::Production || entType == Activity::Services || entType == Activity::Agriculture);
}

void TProject::SetCostSharing(int method)
{
    if (entType == Activity::Trade || IsUnion() || method == m_costSharing)
        return;
    command([&] {
        if (const char old = costSharingLetter(m_costSharing))
            setOption(old, false);
        m_costSharing = method;
        if (const char letter = costSharingLetter(method))
            setOption(letter, true);
        if (TFamily *costs = family(GetMainFamilyNo()))
            m_calculator.mark(*costs, 0);
        m_dataChanged |= !m_inUse;
    });
}

void TProject::SetOptionE(bool on)
{
    if (on && entType != Activity::Agriculture)
        return;
    m_dataChanged |= !m_inUse && has('E') != on;
    setOption('E', on);
}

// Only a plan of production has these. One that a product still needs stays on.
void TProject::setUsedOption(char letter, bool on)
{
    if (isFact || (entType != Activity::Production && entType != Activity::Agriculture) || has(letter) == on || m_destroying)
        return;
    const auto *products = dynamic_cast<const OptionUser *>(GainTotalItem());
    if (!on && products && products->needsOption(letter))
        return;
    setOption(letter, on);
    m_dataChanged |= !m_inUse;
    if (letter == 'Z' || letter == 'F')
        SendCommand(m_host, {.id = letter == 'Z' ? Vm::OptionChanged1 : Vm::OptionChanged2, .arg = this});
}

// Whether a tax stands among the costs or among the other expenses.
void TProject::setTaxOption(char letter, bool on)
{
    if (has(letter) == on)
        return;
    command([&] {
        for (int number : isFact ? std::vector{1} : std::vector{23, GetMainFamilyNo(), 22}) {
            if (auto *user = dynamic_cast<OptionUser *>(family(number)))
                user->optionChanges(letter, on);
        }
        setOption(letter, on);
        m_dataChanged |= !m_inUse;
    });
}

void TProject::SetBalanceViewType(int type)
{
    if (type == GetBalanceViewType())
        return;
    command([&] {
        setOption('b', type == 1);
        setOption('1', type == 2);
        m_dataChanged |= !m_inUse;
        if (TFamily *balance = family(104))
            m_calculator.mark(*balance, 0);
    });
}

bool TProject::IsProjectOfKind(int kind) const
{
    if (!sharesCosts())
        return false;
    if (entType == Activity::Services ? kind > 4 : isFact && kind == 5)
        return false;
    const int costs = GetMainFamilyNo();
    switch (kind) {
    case 1:
        return anyBranch(requireRow(*this, costs, 2, 91), goesByNorms);
    case 2: {
        const TVyrItem &wages = requireRow(*this, costs, 2, 7);
        return !wages.IsDeleted() && goesByNorms(wages);
    }
    case 3:
        return anyBranch(requireRow(*this, costs, 2, 91), goesByNorms)
               || anyBranch(requireRow(*this, costs, 2, 0), [](const TVyrItem &row) {
                      return (row.GetIdentNo() == 7 || row.GetIdentNo() == 51) && row.AllChildrenDeleted() && goesByNorms(row);
                  });
    case 6:
        return isFact ? requireRow(*this, 2, 1, 0).HasEcoFlag(EcoFlag::CommonUnit) : !GetOptionH() && requireRow(*this, 20, 1, 0).HasEcoFlag(EcoFlag::CommonUnit);
    default:
        return true;
    }
}

int TProject::GetActiveFactor(int number) const
{
    const TFamily *found = family(number);
    if (!found)
        return -1;
    const auto chosen = m_activeFactors.find(found->GetFamilyNo());
    return chosen != m_activeFactors.end() ? chosen->second : found->GetFamilyNo() == 1 ? 2 : 0;
}

void TProject::SetActiveFactor(int number, int factor)
{
    if (const TFamily *found = family(number))
        m_activeFactors[found->GetFamilyNo()] = factor;
}
