#include "ExchangeProcs.h"

#include <map>

namespace {

std::map<QString, ExchangeProcs> &registered()
{
    static std::map<QString, ExchangeProcs> classes;
    return classes;
}

ExchangeProcs find(const QString &className)
{
    const auto found = registered().find(className);
    return found == registered().end() ? ExchangeProcs() : found->second;
}

} // namespace

void VyrRegisterExchange(const QString &className, const ExchangeProcs &procs)
{
    if (procs.load || procs.store)
        registered()[className] = procs;
    else
        registered().erase(className);
}

ExchangeProcs::Proc VyrGetLoadProcToClassName(const QString &className) { return find(className).load; }
ExchangeProcs::Proc VyrGetStoreProcToClassName(const QString &className) { return find(className).store; }
