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

void RunLoadHook(TVyrObject &object)
{
    const UpdateLock lock(object);
    if (const ExchangeProc load = VyrGetLoadProcToClassName(classOf(object)))
        load(object);
}

void RunStoreHook(TVyrObject &object)
{
    if (const ExchangeProc store = VyrGetStoreProcToClassName(classOf(object)))
        store(object);
}
