#include "PlainStatements.h"

#include "model/objects/ClassRegistry.h"

namespace {

constexpr PlainStatement entered[] = {
    {"TFinLocalDopInFamily", 111, 4, 5, 5, "TFinLocalInpItem"},                     // what the windows of additional data show
    {"TFinLocalIncomeAndExpensesInFamily", 127, 6, 6, 6, "TFinLocalInpMonoItem"},   // simplified tax
    {"TFinLocalPropertyInFamily", 128, 7, 7, 7, "TFinLocalInpMonoItem"},
};

constexpr PlainStatement workedOut[] = {
    {"TFinLocalReportOutFamily", 109, 11, 8, 116, "TFinLocalOutItem"},              // the report's figures of each single period
    {"TFinLocalBalanceDataFamily", 110, 6, 115, 115, "TFinLocalOutItem"},           // planned payments; the counterparties fill it
    {"TFinLocalBalanceOutFamily", 108, 10, 117, 117, "TFinLocalOutItem"},           // the forecast balance sheet
};

template<class Family> void add(std::span<const PlainStatement> kinds)
{
    for (const PlainStatement &kind : kinds)
        ClassRegistry::add(kind.className, [&kind] { return Owned<TStreamable>(makeOwned<Family>(kind)); });
}

} // namespace

void registerPlainStatements()
{
    add<TFinPlainInFamily>(entered);
    add<TFinLocalOutFamily>(workedOut);
}
