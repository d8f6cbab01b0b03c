#include "PlainStatements.h"

#include "model/objects/ClassRegistry.h"

namespace {

constexpr PlainStatement enteredStatements[] = {
    {"TFinLocalDopInFamily", Family::AdditionalData, StatementGroup::AdditionalData, "TFinLocalInpItem"},
    {"TFinLocalIncomeAndExpensesInFamily", Family::IncomeAndExpenses, StatementGroup::IncomeAndExpenses,
        "TFinLocalInpMonoItem"},
    {"TFinLocalPropertyInFamily", Family::Property, StatementGroup::Property, "TFinLocalInpMonoItem"},
};

constexpr PlainStatement workedOut[] = {
    {"TFinLocalReportOutFamily", Family::ReportOutput, StatementGroup::ReportOutput, "TFinLocalOutItem"},
    {"TFinLocalBalanceDataFamily", Family::PlannedPayments, StatementGroup::PlannedPayments, "TFinLocalOutItem"},
    {"TFinLocalBalanceOutFamily", Family::BalanceOutput, StatementGroup::BalanceOutput, "TFinLocalOutItem"},
};

template<class Statement> void add(std::span<const PlainStatement> kinds)
{
    for (const PlainStatement &kind : kinds)
        ClassRegistry::add(kind.className, [&kind] { return Owned<TStreamable>(makeOwned<Statement>(kind)); });
}

} // namespace

void TFinPlainInFamily::check(PeriodRange periods)
{
    constexpr int AllProperty = 3000, AllSources = 7000; // lines
    if (m_kind.familyNo != Family::Property)
        return;
    errors.DeleteIf([&](const TErrorItem &problem) { return periods.contains(problem.DateIndex); });
    TFinLocalInpItem *property = inputRow(AllProperty), *sources = inputRow(AllSources);
    if (!property || !sources) // a damaged file
        return;
    for (int period : periods)
        compareSides(*property, *sources, period);
}

void registerPlainStatements()
{
    add<TFinPlainInFamily>(enteredStatements);
    add<TFinLocalOutFamily>(workedOut);
}
