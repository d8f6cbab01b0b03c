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
    case 0: return 104;
    case 1: return 105;
    case 2: return 106;
    case 3: return 107;
    case 4: return 111;
    case 6: return 127;
    case 7: return 128;
    default: return 0;
    }
}
