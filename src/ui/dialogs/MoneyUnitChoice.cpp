#include "MoneyUnitChoice.h"

#include <QComboBox>

using namespace Qt::StringLiterals;

MoneyUnitChoice::MoneyUnitChoice(const MoneyUnit &unit, int variantsCurrency) :
    m_variantsCurrency(variantsCurrency), m_currency(unit.currency)
{
    for (const Currency::Scale &scale : Currency::scales())
        m_scale = scale.value == unit.scale ? scale.id : m_scale;
}

void MoneyUnitChoice::addTo(Fields &fields)
{
    QList<Fields::Option> currencies, scales;
    for (const Currency::Entry &currency : Currency::list()) {
        if (currency.code == m_variantsCurrency || currency.code == m_currency)
            currencies << Fields::Option{currency.code, QString::fromUtf16(currency.name)};
    }
    for (const Currency::Scale &scale : Currency::scales())
        scales << Fields::Option{scale.id, QString::fromUtf16(scale.name)};
    m_boxes = {fields.choice(u"&Валюта:"_s, m_currency, currencies),
        fields.choice(u"&Масштаб:"_s, m_scale, scales, Fields::Beside)};
}

void MoneyUnitChoice::lock()
{
    for (QComboBox *box : m_boxes)
        box->setEnabled(false);
}

MoneyUnit MoneyUnitChoice::unit() const
{
    return {m_currency, std::ranges::find(Currency::scales(), m_scale, &Currency::Scale::id)->value};
}
