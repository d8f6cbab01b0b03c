#include "OneLeasing.h"

#include <QCheckBox>
#include <QLabel>
#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

constexpr int LongestLeasingText = 255;
constexpr int LeasingHelp = 70018;

} // namespace

TfmOneLeasing::TfmOneLeasing(const LeasingItemCreateStruct &proposed, const TDateManager &periods, QWidget *parent) :
    Dialog(u"Характеристики лизингового соглашения"_s, parent, Enter::MovesOn),
    m_terms(proposed),
    m_term(periods, proposed.term),
    m_unit(proposed.unit, proposed.unit.currency),
    m_shownScale(proposed.unit.scale),
    m_commission(int(proposed.charges.commission)),
    m_creditFee(int(proposed.charges.creditFee))
{
    Fields &f = *addFields();
    f.setWidths(1, 1);
    f.text(u"&Название:"_s, m_terms.name, LongestLeasingText);
    f.text(u"&Организация-лизингодатель:"_s, m_terms.lessor, LongestLeasingText);
    f.text(u"Объект &лизинга:"_s, m_terms.object, LongestLeasingText);
    m_costField = f.number(u"С&тоимость объекта лизинга:"_s, m_terms.charges.cost);
    m_unitLabels.push_back(f.add({}, new QWidget, Fields::Beside));
    f.heading(u"Способ расчета комиссионного вознаграждения лизингодателю"_s);
    f.radios(m_commission,
        {{int(CommissionMethod::Cost), u"от &балансовой стоимости имущества"_s},
            {int(CommissionMethod::AverageValue), u"от средней за период остаточной стоимости имущества"_s},
            {int(CommissionMethod::EndValue), u"от &остаточной стоимости имущества"_s}});
    m_term.addTo(f, startCaption, endCaption);
    f.heading(u"Денежная единица"_s);
    m_unit.addTo(f);
    f.gap();
    QCheckBox *const tax = f.check(u"Налог на &имущество"_s, m_terms.charges.propertyTax);
    m_initialValueField = f.check(u"Учитывать нач. стоимость объекта"_s, m_terms.charges.taxOnInitialValue);
    connect(tax, &QCheckBox::clicked, this, [this](bool taxed) {
        m_terms.charges.taxOnInitialValue = taxed;
        m_initialValueField->setChecked(taxed);
    });
    f.heading(u"Способ расчета платы лизингодателю за кредитные ресурсы"_s);
    f.radios(m_creditFee,
        {{int(CreditFeeMethod::AverageValue), u"от средней за период остаточной стоимости имущества"_s},
            {int(CreditFeeMethod::CreditRest), u"от остаточной стоимости кредита на начало периода"_s}});
    m_creditField = f.number(u"Сумма кредита:"_s, m_terms.charges.credit);
    m_unitLabels.push_back(f.add({}, new QWidget, Fields::Beside));
    for (TNumInp *amount : {m_costField, m_creditField})
        amount->setScale(m_shownScale);
    setHelp(LeasingHelp);
}

TfmOneLeasing::TfmOneLeasing(const TLeasingItem &agreement, QWidget *parent) :
    TfmOneLeasing(agreement.terms(), agreement.variant()->periods(), parent)
{
    m_unit.lock();
}

void TfmOneLeasing::updateControls()
{
    const bool onCreditRest = CreditFeeMethod(m_creditFee) == CreditFeeMethod::CreditRest;
    const auto isGiven = [](const QString &text) { return !text.trimmed().isEmpty(); };
    m_term.update();
    for (QLabel *label : m_unitLabels)
        label->setText(m_unit.unit().caption());
    followUnit();
    m_initialValueField->setEnabled(m_terms.charges.propertyTax);
    m_creditField->setEnabled(onCreditRest);
    okButton->setEnabled(isGiven(m_terms.name) && isGiven(m_terms.lessor) && isGiven(m_terms.object)
        && m_terms.charges.cost > Fixed() && (!onCreditRest || m_terms.charges.credit > Fixed()));
}

// Another unit leaves the numbers as they were typed.
void TfmOneLeasing::followUnit()
{
    const double scale = m_unit.unit().scale, before = std::exchange(m_shownScale, scale);
    if (scale == before)
        return;
    for (auto [field, amount] :
        {std::pair(m_costField, &m_terms.charges.cost), {m_creditField, &m_terms.charges.credit}}) {
        field->setScale(scale);
        field->setValue(*amount = amount->times(scale / before));
    }
}

LeasingItemCreateStruct TfmOneLeasing::terms() const
{
    LeasingItemCreateStruct agreed = m_terms;
    agreed.term = m_term.term();
    agreed.unit = m_unit.unit();
    agreed.charges.commission = CommissionMethod(m_commission);
    agreed.charges.creditFee = CreditFeeMethod(m_creditFee);
    if (agreed.charges.creditFee != CreditFeeMethod::CreditRest)
        agreed.charges.credit = Fixed();
    return agreed;
}
