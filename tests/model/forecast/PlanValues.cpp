#include "PlanValues.h"

#include "model/economy/expenses/CostCode.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/names/AssetRows.h"
#include "model/names/CostRows.h"
#include "model/names/LoanRows.h"
#include "model/partners/TermsCodes.h"
#include "model/plan/assets/FundsItem.h"
#include "model/plan/products/PlanProductItem.h"
#include "model/plan/taxes/LandTaxItems.h"
#include "model/variant/Project.h"

namespace {

// Values that rows work out when they are asked.
constexpr int computedCodes[] = {EcoCode::Sum, EcoCode::Quantity, EcoCode::Price, EcoCode::InOutput, EcoCode::Spent,
    EcoCode::AnalysedSum, EcoCode::ReportedSum, CostCode::WithSemiProducts, CostCode::InProgress, TaxCode::Paid,
    ProductCode::CostOfSales, ProductCode::UnitCostOfSales, CashLine::Received, CashLine::Paid};

std::set<const TVyrItem *> allRows(const TProject &plan)
{
    std::set<const TVyrItem *> rows;
    for (const TFamily *family : plan.families()) {
        for (const auto &listed : {family->rows(), family->displayOrder()})
            rows.insert(listed.begin(), listed.end());
    }
    for (int ident = 1; ident <= LoanServiceRow::ExchangeDifferences.ident; ++ident)
        rows.insert(plan.findRow({Family::LoanService, 0, ident}));
    for (RowKey key : {ConstructionRow::Domestic, ConstructionRow::Unfinished, ConstructionRow::Invested})
        rows.insert(plan.findRow(key));
    rows.erase(nullptr);
    return rows;
}

// What is entered for the end of a period. The cash-flow report opens with all of the year so far.
bool isStateOf(const TVyrItem &row, const ValueColumn &column)
{
    return column.firstPeriod == 0 && column.entered && column.stored && column.role != Role::Price
        && row.GetFamily()->GetFamilyNo() != Family::CashFlow;
}

const NormList *normsIn(const TVyrItem &row)
{
    auto &resource = const_cast<TVyrItem &>(row);
    if (auto *product = dynamic_cast<TPlanProductItem *>(&resource))
        return product->IsSemiProduct() ? product->consumers() : nullptr;
    auto *expense = dynamic_cast<TExpensesItem *>(&resource);
    return expense ? expense->MasterList() : nullptr;
}

// The periods that the variants share, as indices in each of the two.
struct SharedPeriod {
    int here, there;
    bool isCut; // the third begins when it ends
};
std::vector<SharedPeriod> sharedPeriods(const TDateManager &a, const TDateManager &b, const TDateManager &third)
{
    std::vector<SharedPeriod> shared;
    for (int period = 0; period <= a.lastIndex(); ++period) {
        const QDate end = a.GetDate(period);
        if (const std::optional<int> there = b.IndexOf(end); there >= 0 && third.IndexOf(end) >= 0)
            shared.push_back({period, *there, period > 0 && third.IndexOf(end) == 0});
    }
    return shared;
}

} // namespace

PlanValues::PlanValues(const TProject &plan) : m_periods(plan.periods())
{
    for (const TVyrItem *row : allRows(plan)) {
        if (!row->IsDeleted())
            addRow(*row);
    }
    for (const TFamily *family : plan.families()) {
        addProblems(family->errors);
        addProblems(family->warnings);
    }
    std::ranges::sort(m_problems);
}

void PlanValues::addProblems(const TErrorList &list)
{
    for (const TErrorItem &problem : list)
        m_problems.push_back({m_periods.GetDate(problem.DateIndex),
            std::to_string(problem.MessageID) + ": " + problem.Text.toStdString()});
}

void PlanValues::addRow(const TVyrItem &row)
{
    const TFamily &family = *row.GetFamily();
    const bool isOpeningBalance = family.GetFamilyNo() == Family::Balance && !family.variant()->GetIsFact();
    const auto *plot = dynamic_cast<const TFundsItem *>(&row);
    const bool mayWait = dynamic_cast<const TOneLandTaxItem *>(&row); // its base, for the plot's date of ownership
    const auto placeOf = [&](int code, int product) {
        return Place{family.second(), family.GetFamilyNo(), row.GetGroupNo(), row.GetIdentNo(), code, product};
    };
    const auto add = [&](int code, int product, const auto &valueIn) {
        std::vector<double> values;
        for (int period = 0; period <= row.lastPeriod(); ++period)
            values.push_back((period > 0 && isOpeningBalance) || (period == 0 && mayWait) ? 0 : valueIn(period));
        if (std::ranges::any_of(values, [](double value) { return std::abs(value) > 1e-6; }))
            m_series[placeOf(code, product)] = values;
    };
    const auto addCode = [&](int code) {
        add(code, 0, [&](int period) {
            const bool isEstimate = code == ProductCode::PassedShare && period == 0; // of an opening balance
            return isEstimate ? 0 : double(row.GetData(period, code).toReal());
        });
    };
    for (const ValueColumn &column : row.rowClass().columns) {
        if (column.code != CostCode::OutputQuantity) // read only as the quantity, and kept only while it is
            addCode(column.code);
        if (isStateOf(row, column))
            m_states.insert(placeOf(column.code, 0));
    }
    if (plot && plot->isLand())
        add(TaxCode::CadastralValue, 0, [&](int) { return double(plot->GetCadastralValue().toReal()); });
    if (family.GetFamilyNo() < Family::Balance)
        std::ranges::for_each(computedCodes, addCode);
    if (dynamic_cast<const TPlanProductItem *>(&row)) { // the details of its cost price
        for (int code = ProductCode::BaseShare; code <= ProductCode::SoldWithoutOverheads; ++code)
            addCode(code);
    }
    const NormList *norms = normsIn(row);
    if (!norms)
        return;
    for (const auto &norm : *norms) {
        for (int code : {NormValue::Entered, NormValue::UsedMoney, NormValue::FinishedMoney, NormValue::InProgressMoney,
                 NormValue::StockUnitMoney, NormValue::StockUnitQuantity})
            add(code, norm->productIdent(), [&](int period) { return norm->GetValue(period, code); });
    }
}

testing::AssertionResult PlanValues::areThoseOf(
    const TProject &other, const TDateManager &periods, double tolerance) const
{
    const PlanValues theirs(other);
    testing::AssertionResult same = areValuesOf(theirs, periods, tolerance);
    if (!same || int(sharedPeriods(m_periods, theirs.m_periods, periods).size()) <= m_periods.lastIndex())
        return same;
    std::vector<Problem> differing;
    std::ranges::set_symmetric_difference(m_problems, theirs.m_problems, std::back_inserter(differing));
    if (!differing.empty())
        return testing::AssertionFailure() << "only one of them has the problem " << differing.front().second;
    return same;
}

testing::AssertionResult PlanValues::areValuesOf(
    const PlanValues &theirs, const TDateManager &periods, double tolerance) const
{
    const std::vector<SharedPeriod> shared = sharedPeriods(m_periods, theirs.m_periods, periods);
    std::set<Place> places;
    for (const auto *series : {&m_series, &theirs.m_series}) {
        for (const auto &[place, values] : *series)
            places.insert(place);
    }
    for (const Place &place : places) {
        const auto in = [&](const PlanValues &all, int SharedPeriod::*index) {
            const auto found = all.m_series.find(place);
            Series values(shared.size());
            for (std::size_t i = 0; i < shared.size() && found != all.m_series.end(); ++i) {
                if (!shared[i].isCut || m_states.contains(place))
                    values[i] = found->second[std::size_t(shared[i].*index)];
            }
            return values;
        };
        const Series a = in(*this, &SharedPeriod::here), b = in(theirs, &SharedPeriod::there);
        if (std::ranges::equal(a, b, [&](double x, double y) { return std::abs(x - y) < tolerance; }))
            continue;
        const auto &[order, family, group, ident, code, product] = place;
        testing::AssertionResult failure = testing::AssertionFailure();
        failure << "row " << family << '/' << group << '/' << ident << ", code " << code
                << (product ? " of its norm for " + std::to_string(product) : "");
        for (const Series *series : {&a, &b}) {
            failure << (series == &a ? ":" : " became");
            for (double value : *series)
                failure << ' ' << QString::number(value, 'g', 14).toStdString();
        }
        return failure;
    }
    return testing::AssertionSuccess();
}

std::vector<std::string> errorsOf(const TProject &plan)
{
    std::vector<std::string> texts;
    for (const TFamily *family : plan.families()) {
        for (const TErrorItem &problem : family->errors)
            texts.push_back(QStringLiteral("%1 %2: %3")
                    .arg(problem.MessageID)
                    .arg(problem.DateIndex)
                    .arg(problem.Text)
                    .toStdString());
    }
    return texts;
}
