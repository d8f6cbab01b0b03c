#include "Project.h"
#include "VariantHost.h"

#include "base/Shell.h"
#include "model/names/CostRows.h"
#include "model/names/EcoFlag.h"

namespace {

bool goesByNorms(const TVyrItem &row) { return row.goesByNorms(); }

QString costSharingCaption(int method)
{
    switch (method) {
    case CostSharing::Materials: return QStringLiteral("пропорционально прямым материальным затратам");
    case CostSharing::Wages: return QStringLiteral("пропорционально прямым затратам на заработную плату");
    case CostSharing::DirectCosts: return QStringLiteral("пропорционально прямым затратам в целом");
    case CostSharing::Output: return QStringLiteral("пропорционально объемам произведенной продукции");
    default: return {};
    }
}

template<class Test> bool anyBranch(const TVyrItem &row, Test test)
{
    return std::any_of(row.branches().begin(), row.branches().end(),
        [&](const TVyrItem *branch) { return !branch->IsDeleted() && test(*branch); });
}

} // namespace

bool TProject::sharesCosts() const { return !IsUnion() && knowsNorms(); }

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
        if (TFamily *costs = family(Family::Costs))
            m_calculator.mark(*costs, 0);
        m_dataChanged |= !m_inUse;
    });
}

void TProject::checkCostSharing(int costLine)
{
    const int method = m_costSharing;
    const bool isOfMaterials = costLine == CostRow::Materials.ident
        || (costLine >= CostRow::RawMaterials.ident && costLine <= CostRow::OwnMaterials.ident);
    const auto losesBase = [&] {
        switch (method) {
        case CostSharing::Wages: return costLine == CostRow::DirectWages.ident;
        case CostSharing::Materials: return isOfMaterials && !IsProjectOfKind(method);
        case CostSharing::DirectCosts: return !IsProjectOfKind(method);
        case CostSharing::Output: return costLine == 0;
        default: return false;
        }
    };
    if (!losesBase())
        return;
    if (m_host && !isTrial)
        m_host->shell().ShowWarning(
            QStringLiteral("Невозможно дальнейшее использование метода распределения косвенных затрат %1. "
                           "Будет использоваться метод распределения пропорционально выручке от реализации.")
                .arg(costSharingCaption(method)));
    SetCostSharing(CostSharing::Revenue);
}

void TProject::SetOptionE(bool on)
{
    if (on && entType != Activity::Agriculture)
        return;
    m_dataChanged |= !m_inUse && has(Option::AgriculturalTax) != on;
    setOption(Option::AgriculturalTax, on);
}

// Only a plan of production has these. One that a product still needs stays on.
void TProject::setUsedOption(char letter, bool on)
{
    if (isFact || !makesProducts() || has(letter) == on || m_destroying)
        return;
    const auto *products = dynamic_cast<const OptionUser *>(GainTotalItem());
    if (!on && products && products->needsOption(letter))
        return;
    setOption(letter, on);
    m_dataChanged |= !m_inUse;
    if (letter == Option::WorkInProgress || letter == Option::OwnMaterials)
        SendCommand(
            m_host, {.id = letter == Option::WorkInProgress ? Vm::OptionChanged1 : Vm::OptionChanged2, .arg = this});
}

// Whether a tax stands among the costs or among the other expenses.
void TProject::setTaxOption(char letter, bool on)
{
    if (has(letter) == on)
        return;
    command([&] {
        for (int number : {Family::Taxes, Family::Costs}) {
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
        setOption(Option::ExtendedBalance, type == 1);
        setOption(Option::FullBalance, type == 2);
        m_dataChanged |= !m_inUse;
        RecalcProject(Family::Balance, 0);
        for (int family : {Family::LoanService, Family::FactCosts}) // they compare debts and stocks with what is shown
            RecalcProject(family, 0);
    });
}

void TProject::SetStrategicKPECalcMethod(bool on)
{
    m_dataChanged |= has(Option::StrategicIndicators) != on;
    setOption(Option::StrategicIndicators, on);
}

bool TProject::knowsCostSharing(int method) const
{
    if (!sharesCosts())
        return false;
    return entType == Activity::Services ? method <= CostSharing::Revenue
                                         : !isFact || method != CostSharing::OutputAtPrice;
}

bool TProject::IsProjectOfKind(int kind) const
{
    if (!knowsCostSharing(kind))
        return false;
    switch (kind) {
    case CostSharing::Materials: return anyBranch(requireRow(*this, CostRow::Materials), goesByNorms);
    case CostSharing::Wages: {
        const TVyrItem &wages = requireRow(*this, CostRow::DirectWages);
        return !wages.IsDeleted() && goesByNorms(wages);
    }
    case CostSharing::DirectCosts:
        return anyBranch(requireRow(*this, CostRow::Materials), goesByNorms)
            || anyBranch(requireRow(*this, CostRow::Direct), [](const TVyrItem &row) {
                   return (row.id() == CostRow::DirectWages.id() || row.id() == CostRow::OtherVariable.id())
                       && row.LiveChildCount() > 0 && goesByNorms(row);
               });
    case CostSharing::Output:
        return isFact ? requireRow(*this, FactRevenueRow::Total).HasEcoFlag(EcoFlag::CommonUnit)
                      : !GetOptionH() && requireRow(*this, RevenueRow::Total).HasEcoFlag(EcoFlag::CommonUnit);
    default: return true;
    }
}

int TProject::GetActiveFactor(int number) const
{
    const TFamily *found = family(number);
    if (!found)
        return -1;
    const auto chosen = m_activeFactors.find(found->GetFamilyNo());
    if (chosen != m_activeFactors.end())
        return chosen->second;
    if (number == Family::Partners || number == Family::Payments)
        return ActiveFactor::Quantity; // their second column: payment terms are entered in per cent, and amounts follow
    return isFact ? ActiveFactor::Price : ActiveFactor::Sum; // the books give sums, a plan starts from prices
}

void TProject::SetActiveFactor(int number, int factor)
{
    if (const TFamily *found = family(number))
        m_activeFactors[found->GetFamilyNo()] = factor;
}
