#pragma once

#include "VariantHost.h"

#include "base/Error.h"
#include "model/objects/GlobalInfo.h"

// A host without a user interface, for tools, tests and benchmarks. It provides the global families.
class PlainHost : public VariantHost {
public:
    explicit PlainHost(const GlobalInfo &info) : m_info(info) { }

    IShell &shell() const override { throw Error(QStringLiteral("Здесь некого спросить")); }
    TFamily *globalFamily(int number) const override { return m_info.families->family(number); }
    int GetDateId(QDate date) const override { return m_info.editions.IndexOfDate(date); }
    bool GetFinYear_360() const override { return true; }
    bool GetEnterpriseInfo(TOrgInfoRec &) const override { return false; }
    QString GetProjectDocumentName(int) const override { return {}; }
    QString ChooseDocumentFileName(const QString &) const override { return {}; }

private:
    const GlobalInfo &m_info;
};
