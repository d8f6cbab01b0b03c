#include "PartnerConsts.h"

#include "PartnerRecord.h"
#include "ProjectCreateStruct.h"

using namespace Qt::StringLiterals;

QString PartnerConsts::others(int activity, int role)
{
    switch (role) {
    case TPartnerRecord::Buyer:
        return activity == ProjectCreateStruct::Services ? u"Прочие потребители"_s : u"Прочие покупатели"_s;
    case TPartnerRecord::ResourceSupplier:
    case TPartnerRecord::AssetSupplier: return u"Прочие поставщики"_s;
    case TPartnerRecord::ServiceSupplier: return u"Прочие поставщики и подрядчики"_s;
    default: return u"Прочие дебиторы"_s;
    }
}

QString PartnerConsts::groupTitle(int activity, int role)
{
    const bool trades = activity == ProjectCreateStruct::Trade;
    switch (role) {
    case TPartnerRecord::Buyer:
        return trades                                   ? u"Реализация товаров"_s
            : activity == ProjectCreateStruct::Services ? u"Реализация услуг"_s
                                                        : u"Реализация продукции"_s;
    case TPartnerRecord::ResourceSupplier:
        return trades ? u"Приобретение товаров"_s : u"Приобретение материальных ресурсов"_s;
    case TPartnerRecord::AssetSupplier: return u"Приобретение основных средств"_s;
    default: return {};
    }
}
