#include "CustInOutDrv.h"

#include "base/libraries/Brennik.h"
#include "base/libraries/EntryPoint.h"
#include "model/partners/PartnersFamily.h"
#include "model/variant/Project.h"

using namespace Qt::StringLiterals;

namespace {

constexpr std::uint8_t DirectorySetting = 0;

template<class Function> Function *directoryExport(const char *name)
{
    try {
        return entryPoint<Function>(u"Brennik"_s, name);
    } catch (const Error &error) {
        qWarning("%s", error.what());
        throw Error(u"Ошибка при загрузке Brennik.dll"_s);
    }
}

void startDirectory(QWidget *parent)
{
    if (!directoryExport<decltype(InitDLL)>("InitDLL")(parent, ""))
        throw Error(u"Ошибка при инициализации Brennik.dll"_s);
}

} // namespace

bool CallChoiceCustomers(TSelectCustomers &record, bool readOnly, QWidget *parent)
{
    startDirectory(parent);
    return directoryExport<decltype(ChoiceCustomers)>("ChoiceCustomers")(&record, DirectorySetting, readOnly);
}

bool CallSelectCustomersToItem(TSelectCustomersForItem &record, RecordList &chosen, QWidget *parent)
{
    startDirectory(parent);
    return directoryExport<decltype(SelectCustomersToItem)>("SelectCustomersToItem")(
        &record, DirectorySetting, &chosen);
}

bool CallLinkPartnersToDB(TSelectCustomers &record, QWidget *parent)
{
    using Link = std::uint8_t(TSelectCustomers *);
    startDirectory(parent);
    Link *link = nullptr;
    try {
        link = entryPoint<Link>(u"Brennik"_s, "LinkPartnersToDB");
    } catch (const Error &) {
        return false;
    }
    return link(&record);
}

TSelectCustomers directoryRecord(TProject *variant)
{
    if (!variant)
        return {};
    return {.EntNum = variant->entNum.value_or(0),
        .EntName = variant->entName,
        .VarNum = variant->varNum.value_or(-1),
        .EntType = variant->GetEntType(),
        .PartnerList = variant->GetIsFact() ? nullptr : &TPartnersFamily::of(*variant).partnerList()};
}
