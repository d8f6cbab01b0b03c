#include "CustomerChangedDialog.h"

#include "base/Shell.h"
#include "model/partners/PartnerItem.h"
#include "model/plan/assets/AssetCodes.h"
#include "model/variant/Project.h"
#include "ui/dialogs/Losses.h"

using namespace Qt::StringLiterals;

namespace {

struct PartnerWording {
    QString caption, item, partner;
    QString foreign = {}; // the text of the mark; empty where there is none
    QString goods = {}; // what else the mark concerns
};

PartnerWording partnerWording(const TCustomerItem &row)
{
    const int activity = row.variant()->GetEntType();
    if (row.PartnerGroup() == RowGroup::Customers) {
        if (activity == Activity::Services)
            return {u"Изменение характеристик потребителя услуг"_s, u"Вид услуги:"_s, u"Потребитель:"_s};
        const QString partner = u"Покупатель:"_s, exports = u"Продажа на &экспорт"_s;
        if (activity == Activity::Trade)
            return {u"Изменение характеристик покупателя товара"_s, u"Товар:"_s, partner, exports, u"товаров"_s};
        return {u"Изменение характеристик покупателя продукции"_s, u"Продукция:"_s, partner, exports, u"продукции"_s};
    }
    const QString caption = u"Изменение характеристик поставщика"_s, partner = u"Поставщик:"_s;
    const QString imports = u"&Закупка по импорту"_s;
    if (row.PartnerGroup() == RowGroup::AssetSuppliers)
        return {
            caption, u"Объект:"_s, partner, row.owner()->HasEcoFlag(AssetFlag::Land) ? QString() : imports, u"ОС"_s};
    if (activity == Activity::Trade)
        return {caption, u"Товар:"_s, partner, imports, u"товаров"_s};
    return {caption, u"Ресурс:"_s, partner, activity == Activity::Services ? QString() : imports,
        u"материальных ресурсов"_s};
}

QString foreignWarning(const TCustomerItem &row, bool isForeign)
{
    const QString goods = partnerWording(row).goods;
    if (row.PartnerGroup() != RowGroup::Customers) {
        return u"Внимание! Признак <закупка по импорту> будет %1 для всех видов %2, закупаемых у данного поставщика."_s
            .arg(isForeign ? u"установлен"_s : u"сброшен"_s, goods);
    }
    if (isForeign) {
        return u"Внимание! Установлен признак \"продажа на экспорт\". "
               u"Платежи покупателя за все виды %1 будут освобождаться от НДС."_s.arg(goods);
    }
    return u"Внимание! Признак \"продажа на экспорт\" отменен. "
           u"Платежи покупателя за все виды %1 будут облагаться НДС."_s.arg(goods);
}

} // namespace

TCustomerChangedDialog::TCustomerChangedDialog(const TCustomerItem &row, QWidget *parent) :
    Dialog(partnerWording(row).caption, parent),
    m_unit(row.moneyUnit(), row.variant()->GetCurrencyID()),
    m_isForeign(row.isForeign())
{
    constexpr int HelpTopic = 70196;
    const PartnerWording wording = partnerWording(row);
    Fields *fields = addFields();
    fields->shown(wording.item, row.owner()->GetName());
    fields->shown(wording.partner, row.GetName());
    fields->heading(u"Денежная единица"_s);
    m_unit.addTo(*fields);
    if (!wording.foreign.isEmpty()) {
        fields->gap();
        fields->check(wording.foreign, m_isForeign);
    }
    setHelp(HelpTopic);
}

std::optional<PartnerTraits> ChangeCustomerItem(const TCustomerItem &row, IShell &shell, QWidget *parent)
{
    TCustomerChangedDialog dialog(row, parent);
    if (!dialog.run())
        return std::nullopt;
    PartnerTraits traits = dialog.traits();
    const bool changesNoVat = row.PartnerGroup() == RowGroup::Customers && row.variant()->GetOptionE();
    const bool reachesOthers = traits.isForeign != row.isForeign() && row.partner()->LiveChildCount() > 1;
    const auto change = [&](TVyrItem &copy) { static_cast<TCustomerItem &>(copy).setForeign(traits.isForeign); };
    QStringList warnings = {reachesOthers && !changesNoVat ? foreignWarning(row, traits.isForeign) : QString(),
        textOf(lossesBy(dynamic_cast<TProject &>(*row.variant()), onRow(row, change)))};
    warnings.removeAll(QString());
    if (!warnings.isEmpty() && !shell.WarningOkCancel(warnings.join(u'\n')))
        traits.isForeign = row.isForeign();
    return traits;
}
