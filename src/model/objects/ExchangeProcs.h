#pragma once

#include <QString>

#include <functional>

class TVyrObject;

// Hooks, registered by class name, through which other programs load and store objects. This program registers none.
using ExchangeProc = std::function<void(TVyrObject &)>;

void registerExchangeProcs(const QString &className, ExchangeProc load, ExchangeProc store);
ExchangeProc VyrGetLoadProcToClassName(const QString &className); // empty when there is none
ExchangeProc VyrGetStoreProcToClassName(const QString &className);
ExchangeProc VyrGetLoadProcToObject(const TVyrObject &object); // by its class name
ExchangeProc VyrGetStoreProcToObject(const TVyrObject &object);

void RunLoadHook(TVyrObject &object); // calls the hook of the object's class, if any, as one change
void RunStoreHook(TVyrObject &object);
