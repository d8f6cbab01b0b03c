#pragma once

#include <QString>

#include <functional>

class TVyrObject;

// How objects of a class give their data to another program and take them from it. Whoever speaks with one registers
// what to do; a class without an entry exchanges nothing.
struct ExchangeProcs {
    using Proc = std::function<void(TVyrObject &)>;
    Proc load = {}, store = {};
};

void VyrRegisterExchange(const QString &className, const ExchangeProcs &procs); // nothing in both: forgets the class

ExchangeProcs::Proc VyrGetLoadProcToClassName(const QString &className); // by its exact name
ExchangeProcs::Proc VyrGetStoreProcToClassName(const QString &className);
