#include "RoleChecks.h"

#include "base/libraries/ProjectCreateStruct.h"

#include <QCheckBox>

using namespace Qt::StringLiterals;

QString RoleChecks::caption(int activity, int role)
{
    const bool trades = activity == ProjectCreateStruct::Trade, serves = activity == ProjectCreateStruct::Services;
    switch (role) {
    case TPartnerRecord::Buyer:
        return trades ? u"По&купатель"_s : serves ? u"Потре&битель услуг"_s : u"По&купатель продукции"_s;
    case TPartnerRecord::ResourceSupplier: return trades ? u"Поставщик &товаров"_s : u"Поставщик &ресурсов"_s;
    case TPartnerRecord::AssetSupplier: return u"Постав&щик ОС и НА"_s;
    default: return u"Поставщик р&абот, услуг"_s;
    }
}

void RoleChecks::add(Fields *fields, int activity, const TPartnerRecord &record)
{
    fields->heading(u"Статус контрагента"_s);
    for (int role = 1; role <= Count; ++role) {
        bool &checked = m_checked[std::size_t(role - 1)];
        checked = record.hasStatus(role);
        fields->check(caption(activity, role), checked)->setEnabled(record.useCount(role) == 0);
    }
}

void RoleChecks::store(TPartnerRecord &record) const
{
    for (int role = 1; role <= Count; ++role)
        record.SetStatusBit(role, m_checked[std::size_t(role - 1)]);
}
