#include "Statements.h"

#include "FinBalanceInputFamily.h"
#include "FinReportFamilies.h"
#include "GlobalFamilies.h"
#include "PlainStatements.h"
#include "SimpleItems.h"

#include "model/objects/ClassRegistry.h"

void registerStatements()
{
    registerHolders();
    registerSimpleItems();
    registerGlobalStatementRows();
    registerLocalStatementRows();
    registerGlobalFamilies();
    registerPlainStatements();
    ClassRegistry::add<TFinGlobalInpFamily>();
    ClassRegistry::add<TFinGlobalOutFamily>();
    ClassRegistry::add<TFinBalanceInputFamily>();
    ClassRegistry::add<TFinPlanBalanceInputFamily>();
    ClassRegistry::add<TFinReportInputFamily>();
    ClassRegistry::add<TFinReportAddInputFamily>();
    ClassRegistry::add<TFinStocksInputFamily>();
}

int GroupToFamilyID(int group)
{
    switch (group) {
    case StatementGroup::Balance: return Family::Balance;
    case StatementGroup::Report: return Family::Report;
    case StatementGroup::ReportAddition: return Family::ReportAddition;
    case StatementGroup::Shares: return Family::Shares;
    case StatementGroup::AdditionalData: return Family::AdditionalData;
    case StatementGroup::IncomeAndExpenses: return Family::IncomeAndExpenses;
    case StatementGroup::Property: return Family::Property;
    default: return 0;
    }
}

bool hasEntries(const TFamily &statement, int period, int column)
{
    return std::ranges::any_of(
        statement.rows(), [=](const TVyrItem *row) { return row->value(period, column) != Fixed(); });
}
