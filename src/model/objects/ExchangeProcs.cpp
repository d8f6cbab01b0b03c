#include "ExchangeProcs.h"

#include "VyrObject.h"

#include <QHash>

namespace {

struct Procs {
    ExchangeProc load, store;
};

QHash<QString, Procs> &registered()
{
    static QHash<QString, Procs> table;
    return table;
}

QString classOf(const TVyrObject &object) { return QString::fromLatin1(object.className()); }

} // namespace

void registerExchangeProcs(const QString &className, ExchangeProc load, ExchangeProc store)
{
    registered().insert(className, {std::move(load), std::move(store)});
}

ExchangeProc VyrGetLoadProcToClassName(const QString &className) { return registered().value(className).load; }
ExchangeProc VyrGetStoreProcToClassName(const QString &className) { return registered().value(className).store; }

ExchangeProc VyrGetLoadProcToObject(const TVyrObject &object) { return VyrGetLoadProcToClassName(classOf(object)); }
ExchangeProc VyrGetStoreProcToObject(const TVyrObject &object) { return VyrGetStoreProcToClassName(classOf(object)); }

void RunLoadHook(TVyrObject &object)
{
    const UpdateLock lock(object);
    if (const ExchangeProc load = VyrGetLoadProcToObject(object))
        load(object);
}

void RunStoreHook(TVyrObject &object)
{
    if (const ExchangeProc store = VyrGetStoreProcToObject(object))
        store(object);
}
