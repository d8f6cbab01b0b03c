#pragma once

#include <QString>

#include <functional>

class TVyrObject;

// Procedures by which other programs fill the objects of a class and fetch what they hold, kept by class name.
// This program registers none itself.
using ExchangeProc = std::function<void(TVyrObject &)>;

void registerExchangeProcs(const QString &className, ExchangeProc load, ExchangeProc store);
ExchangeProc VyrGetLoadProcToClassName(const QString &className); // empty when there is none
ExchangeProc VyrGetStoreProcToClassName(const QString &className);

void RunLoadHook(TVyrObject &object); // by the procedure of its class, as one change; nothing happens without one
void RunStoreHook(TVyrObject &object);
