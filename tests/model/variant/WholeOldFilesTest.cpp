#include "OldVariantFile.h"

#include "base/files/SafeFile.h"
#include "model/cashflow/FactInputFlowFamily.h"
#include "model/cashflow/InpBudgetFamily.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/leasing/LeasingFamily.h"
#include "model/names/ForecastRows.h"
#include "model/names/LoanRows.h"
#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/plan/taxes/TaxCodes.h"

// Whole files of every format version, opened as the list of variants opens them.

namespace {

using Values = Books::Values;

Values valuesOf(const TProject &variant, RowKey key, int code = EcoCode::Sum)
{
    return Books::of(requireRow(variant, key), code);
}

// The older editions of the cash-flow report had other totals.
std::set<int> problemsOf(const TProject &variant)
{
    std::set<int> found;
    for (const TFamily *family : variant.families()) {
        if (family->GetFamilyNo() == Family::CashFlow)
            continue;
        for (const TErrorList *list : {&family->errors, &family->warnings}) {
            for (const TErrorItem &problem : *list)
                found.insert(int(problem.MessageID));
        }
    }
    return found;
}

void expectEntries(const TProject &variant, const OldEnterprise &enterprise)
{
    const auto always = [](double value) { return Values(4, value); };
    if (variant.knowsNorms()) { // each product or service bears its share of the costs
        EXPECT_GT(variant.GainTotalItem()->GetData(1, ProductCode::OutputCost), Fixed());
    }
    const int balance = enterprise.isFact ? 4 : 0;
    EXPECT_EQ(line(variant, StatementGroup::Balance, 260, balance).GetData(balance, 0).toReal(), OldEnterprise::Cash);
    EXPECT_EQ(valuesOf(variant, TotalRow::Revenue), always(OldEnterprise::Revenue));
    EXPECT_EQ(valuesOf(variant, TotalRow::Costs), always(enterprise.costs()));
    if (enterprise.hasMaterial() && enterprise.version >= (enterprise.isFact ? 9 : 4)) { // norms came with these
        const NormList &norms =
            *dynamic_cast<TExpensesItem &>(*requireRow(variant, CostRow::RawMaterials).branches().back()).MasterList();
        EXPECT_EQ(norms.total(4, NormValue::Entered).toReal(), OldEnterprise::Norm);
    }
    EXPECT_EQ(variant.GetCostSharing(), variant.knowsNorms() ? CostSharing::Revenue : CostSharing::None);
    if (enterprise.isFact) {
        if (variant.makesProducts()) {
            EXPECT_EQ(valuesOf(variant, TotalRow::Revenue, ProductCode::OutputCost), always(enterprise.costs()));
        }
        const auto &report = familyOf<TFactInputFlowFamily>(variant, Family::CashFlow);
        EXPECT_EQ(report.amount(FlowLine::FromCustomers, 4, FlowCode::Reported).toReal(), OldEnterprise::Receipts);
        EXPECT_EQ(requireRow(variant, OldEnterprise::PaidTaxes).GetData(1, BudgetCode::Total).toReal(),
            OldEnterprise::TaxesPaid);
    } else {
        EXPECT_EQ(valuesOf(variant, LoanServiceRow::RegionalObtained), (Values{OldEnterprise::Loan, 0, 0, 0}));
        EXPECT_EQ(valuesOf(variant, OperationRow::RoubleInterest), always(30));
        const TLeasingItem &lease = *familyOf<TLeasingFamily>(variant, Family::Leasing).agreements().at(0);
        EXPECT_EQ(Books::of(lease.GetAgreementRow(LeasingKind::Accrued)), always(30 + 6));
        EXPECT_EQ(valuesOf(variant, RateRow::Refinancing), always(OldEnterprise::RefinancingRate));
        EXPECT_FALSE(variant.findRow(RateRow::Refinancing.in(Family::Taxes)));
        EXPECT_FALSE(requireRow(variant, CostRow::Depreciation).HasEcoFlag(EcoFlag::WhollyInVatBase));
    }
}

// Before version 14 one row held all taxes in the costs, and two thirds of them were paid at once.
Values cashOf(const TProject &entered, int version)
{
    Values cash = valuesOf(entered, ForecastRow::Cash);
    for (double &amount : cash)
        amount -= version < 14 ? OldEnterprise::TransportTax * 2 / 3 : 0;
    return cash;
}

void expectResults(const TProject &variant, const TProject &entered, int version)
{
    EXPECT_EQ(problemsOf(variant), problemsOf(entered));
    if (entered.IsSimplifiedTax()) {
        for (const TVyrItem *row : entered.family(Family::Property)->rows())
            EXPECT_EQ(Books::of(*variant.family(Family::Property)->FindItem(row->id())), Books::of(*row));
    } else if (!entered.isFact) {
        EXPECT_EQ(valuesOf(variant, TaxRow::VatOnSales), Values(4, OldEnterprise::Revenue * 0.18));
        EXPECT_EQ(Books::of(requireRow(variant, CostRow::TransportTax), TaxCode::RegionalShare), Values(4, 100));
        EXPECT_EQ(valuesOf(variant, ProfitRow::BeforeTax), valuesOf(entered, ProfitRow::BeforeTax));
        EXPECT_EQ(valuesOf(variant, CostRow::VatBase), valuesOf(entered, CostRow::VatBase));
        EXPECT_EQ(valuesOf(variant, ForecastRow::Cash), cashOf(entered, version));
    }
}

class WholeOldFiles : public testing::TestWithParam<int> { };

} // namespace

TEST_P(WholeOldFiles, OpenWithWhatWasEnteredAndAreSavedInTodaysFormat)
{
    for (const OldEnterprise &enterprise : oldEnterprises(GetParam())) {
        SCOPED_TRACE(nameOf(enterprise));
        const std::unique_ptr<Books> books = enterprise.books();
        SafeFile::replace(books->fileName(), enterprise.file(*books->project));
        for (const char *time : {"from the old file", "saved again"}) {
            SCOPED_TRACE(time);
            Owned<TProject> opened;
            try {
                opened = openVariant(books->fileName(), &books->host);
            } catch (const Error &error) {
                ADD_FAILURE() << error.what();
                break;
            }
            if (!opened->IsSimplifiedTax())
                expectEntries(*opened, enterprise);
            expectResults(*opened, *books->project, enterprise.version);
            opened->SaveToFile(books->fileName());
        }
    }
}

INSTANTIATE_TEST_SUITE_P(
    EachVersion, WholeOldFiles, testing::Range(1, TProject::CurrentFormatVersion), testing::PrintToStringParamName());

// Earlier builds gave that mark to the taxes of old files, and saved it.
TEST(WholeOldFilesSavedSince, TaxesInCostsBearNoVat)
{
    for (const OldEnterprise &enterprise : oldEnterprises(TProject::CurrentFormatVersion)) {
        if (enterprise.isFact)
            continue;
        SCOPED_TRACE(nameOf(enterprise));
        const std::unique_ptr<Books> books = enterprise.books();
        const Values base = books->of(CostRow::VatBase);
        books->row(CostRow::Taxes).SetEcoFlags({EcoFlag::WhollyInVatBase}, true);
        EXPECT_EQ(valuesOf(*books->reopened(), CostRow::VatBase), base);
    }
}
