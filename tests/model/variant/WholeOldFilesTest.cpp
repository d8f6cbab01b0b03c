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

// Files before version 11 know no VAT in costs, so the same plan spends less there.
void expectResults(const TProject &variant, const TProject &entered, int version)
{
    if (entered.IsSimplifiedTax()) {
        for (const TVyrItem *row : entered.family(Family::Property)->rows())
            EXPECT_EQ(Books::of(*variant.family(Family::Property)->FindItem(row->id())), Books::of(*row));
    } else if (!entered.isFact) {
        if (version < 11) { // which know no rate of a single product
            EXPECT_EQ(valuesOf(variant, TaxRow::VatOnSales), Values(4, OldEnterprise::Revenue * 0.18));
        }
        EXPECT_EQ(Books::of(requireRow(variant, CostRow::TransportTax), TaxCode::RegionalShare), Values(4, 100));
        EXPECT_EQ(valuesOf(variant, ProfitRow::BeforeTax), valuesOf(entered, ProfitRow::BeforeTax));
        if (version >= 11) {
            EXPECT_EQ(valuesOf(variant, ForecastRow::Cash), valuesOf(entered, ForecastRow::Cash));
        }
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
