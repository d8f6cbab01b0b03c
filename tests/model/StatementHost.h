#pragma once

#include "model/ModelClasses.h"
#include "model/variant/PlainHost.h"
#include "model/variant/VariantLife.h"

// The host of variants in tests and benchmarks. It has the global families that the program is delivered with.
inline PlainHost &statementHost()
{
    static const GlobalInfo info = [] {
        registerModelClasses();
        GlobalInfo read;
        read.LoadFromFile(QStringLiteral(TEMPLATES "/InputGlobalInfo.MNG"));
        return read;
    }();
    static PlainHost host(info);
    return host;
}
