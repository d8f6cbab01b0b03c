#include "TaxItems.h"

#include "BudgetShares.h"
#include "PaymentItems.h"
#include "Taxes.h"
#include "VatRates.h"

#include "model/economy/ChildSums.h"
#include "model/economy/GeneralVatRate.h"
#include "model/economy/PeriodText.h"
#include "model/economy/TaxRate.h"
#include "model/families/Family.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/problems/ProblemTable.h"

namespace {

constexpr int FirstVersionWithBudgets = 11;

constexpr RowClass taxRowClasses[] = {
    {TTaxesItem::ClassName, makeRow<TTaxesItem>, taxColumns, storedTaxColumns},
    {TExpensesTaxItem::ClassName, makeRow<TExpensesTaxItem>, expenseTaxColumns, storedTaxColumns},
    {TTaxGroupItem::ClassName, makeRow<TTaxGroupItem>, oneValueColumns},
};

// The parts of the VAT have none, and bases are not paid at all.
bool hasPaymentTerms(const TVyrItem &row)
{
    if (const Tax *tax = findTax(row.id()))
        return tax->terms.has_value();
    return row.GetGroupNo() != RowGroup::Auxiliary && !row.HasEcoFlag(EcoFlag::Vat);
}

} // namespace

void registerTaxItems() { registerRows(taxRowClasses); }

int storedTaxColumns(int version)
{
    return version < FirstVersionWithBudgets ? ecoColumns.back().column + 1 : taxColumns.back().column + 1;
}

void followTaxEdit(TCustomEcoItem &tax, int period, int column)
{
    const Fixed base = tax.value(period, EcoColumn::Quantity), sum = tax.value(period, EcoColumn::Sum),
                unit = tax.rateUnit();
    const bool findsRate = column == EcoColumn::Sum
        ? base != Fixed()
        : column == EcoColumn::Quantity && tax.HasEcoFlag(EcoFlag::PriceFromSum);
    if (findsRate)
        tax.SetCValue(period, Fixed::muldiv(sum, unit, base));
    else if (column == EcoColumn::Quantity || column == EcoColumn::Price)
        tax.SetSValue(period, Fixed::muldiv(base, tax.GetCValue(period), unit));
}

Kind taxValueKind(const TVyrItem &tax, int code)
{
    code %= 100; // reported and displayed values
    if (isBudgetShare(code))
        return Kind::Percent;
    if (code != TaxCode::Base && code != TaxCode::Rate)
        return code == EcoCode::RateFraction ? Kind::Coefficient : Kind::Money;
    if (tax.HasEcoFlag(EcoFlag::CommonUnit))
        return code == TaxCode::Base ? Kind::Quantity : Kind::Money;
    if (tax.HasEcoFlag(EcoFlag::SumOnly))
        return Kind::None;
    return code == TaxCode::Base ? Kind::Money : Kind::Coefficient;
}

// TaxPart

void TaxPart::bindPayment()
{
    if (m_tax.isFromBefore(FirstVersionWithBudgets))
        fillBlankShares();
    if (!hasPaymentTerms(m_tax))
        return;
    m_payment.ensure(m_tax, Family::Payments, TTaxPaymentItem::ClassName,
        {.order = m_tax.Order(), .flags = EcoSet{EcoFlag::Tax}, .source = ImportKey{m_tax.GetFamily()->GetFamilyNo()}});
    m_payment.mirrorDeletion(m_tax);
}

void TaxPart::loaded()
{
    if (m_tax.variant()->GetIsCreateNewProject())
        fillBlankShares();
}

void TaxPart::fillBlankShares()
{
    for (int period = 1; !m_tax.IsDeleted() && period <= m_tax.lastPeriod(); ++period) {
        const std::optional<BudgetShares> usual = usualBudgetShares(m_tax.id(), *m_tax.variant(), period);
        if (usual && budgetSharesOf(m_tax, period) == BudgetShares())
            setBudgetShares(m_tax, period, *usual);
    }
}

void TaxPart::CheckBudgetShares(PeriodRange periods)
{
    constexpr Fixed Least = Fixed::fromRaw(99'9900), Most = Fixed::fromRaw(100'0100);
    m_tax.DeleteErrorsWithId(Problem::BudgetSharesNotWhole, periods);
    for (int period : periods) {
        const Fixed total = budgetSharesOf(m_tax, period).total();
        if (total < Least || total > Most)
            m_tax.AddError(period, Problem::BudgetSharesNotWhole, PeriodText(m_tax, period, MonthCase::Nominative),
                m_tax.GetName(), total < Least ? QStringLiteral("меньше") : QStringLiteral("превышает"));
    }
}

bool TaxPart::hasUsualShares(int period) const
{
    return usualBudgetShares(m_tax.id(), *m_tax.variant(), period) == budgetSharesOf(m_tax, period);
}

void TaxPart::settle(PeriodRange periods)
{
    if (usualBudgetShares(m_tax.id(), *m_tax.variant(), 1))
        CheckBudgetShares(periods);
    if (m_payment || !m_tax.HasAnyEcoFlag({EcoFlag::Tax, EcoFlag::Vat}))
        return;
    for (int period : periods)
        m_tax.SetData(period, TaxCode::Paid, m_tax.GetData(period, TaxCode::Sum));
}

// TTaxesItem

bool TTaxesItem::IsStandard() const
{
    return TaxOn::IsStandard() && id() != OldTaxRow::InOtherExpenses.id() && id() != OldTaxRow::Local.id();
}

bool TTaxesItem::takesRateOnly() const
{
    constexpr ItemId taxes[] = {
        TaxRow::Contributions, TaxRow::PropertyTax, TaxRow::LandTax, TaxRow::ProfitTax, TaxRow::FarmTax};
    return HasEcoFlag(EcoFlag::Vat) || isFundContribution(id()) || std::ranges::count(taxes, id()) > 0;
}

void TTaxesItem::SetData(int period, int code, Fixed value)
{
    if (!isGeneralVatRate(*this) || !variant()->followsEdits())
        return TaxOn::SetData(period, code, value);
    const Fixed before = generalVatRate(*this, id().in(Family::Taxes));
    TaxOn::SetData(period, code, value);
    passVatRateOn(*this, before);
}

bool TTaxesItem::CanStoreValue(int period, int code) const
{
    if (period < 1 || period > lastPeriod() || !takesVatRate(*this))
        return false;
    if (id() == TaxRow::Contributions.id() && hasFundContributions(variant()->periods().GetDate(period)))
        return false; // the funds' rates decide its rate and its split
    if (isBudgetShare(code) || !takesRateOnly())
        return TaxOn::CanStoreValue(period, code);
    const bool isRate = code == TaxCode::Rate || code == EcoCode::RateFraction;
    return isRate && (period == 1 || !HasEcoFlag(EcoFlag::Vat));
}

// A rate of VAT holds for the whole plan.
void TTaxesItem::stored(int period, int column)
{
    if (!HasEcoFlag(EcoFlag::Vat))
        return TaxOn::stored(period, column);
    if (column == EcoColumn::Price && period == 1) {
        for (int later = 2; later <= lastPeriod(); ++later)
            SetCValue(later, GetCValue(1));
    }
}

void TTaxesItem::CopyPeriodData(int code, int from, int to)
{
    if (!IsDeleted())
        enterPeriods(code, {from + 1, to}, GetData(from, code));
}

void TTaxesItem::ClearPeriodData(int code, int from, int to)
{
    if (!IsDeleted())
        enterPeriods(code, {from, to}, Fixed());
}

// Others

void TaxExpense::SetData(int period, int code, Fixed value)
{
    if (code == TaxCode::Base)
        SetNValue(period, value);
    else
        TExpensesItem::SetData(period, code, value);
}

void TTaxGroupItem::evaluate(PeriodRange periods)
{
    if (HasChildren())
        return TOneDataItem::evaluate(periods);
    for (int period : periods) // its last tax may just have left it
        SetData(period, TaxCode::Sum, Fixed());
}

// The VAT in the costs is paid to the suppliers, with what they deliver.
Fixed TTaxGroupItem::GetData(int period, int code) const
{
    if (code != TaxCode::Paid)
        return TOneDataItem::GetData(period, code);
    return sumBelow(*this, [period](const TVyrItem &tax) {
        return tax.id() == CostRow::VatInCosts.id() ? Fixed() : tax.GetData(period, TaxCode::Paid);
    });
}
