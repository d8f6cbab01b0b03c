#include "CustomerCard.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

CustomerCard::CustomerCard(const TPartnerRecord &record, int activity, QWidget *parent) :
    Dialog(record.Name.isEmpty() ? u"Добавление контрагента"_s : u"Изменение характеристик контрагента"_s, parent,
        Enter::ConfirmsOrMovesOn),
    m_before(record),
    m_record(record)
{
    Fields *f = addFields();
    f->text(record.Name.isEmpty() ? u"&Название (псевдоним):"_s : u"&Псевдоним:"_s, m_record.Name, 60);
    f->text(u"&ИНН:"_s, m_record.INN, 12);
    f->text(u"&ОКПО:"_s, m_record.OKPO, 8, Fields::Beside);
    m_roles.add(f, activity, record);
}

TPartnerRecord CustomerCard::record() const
{
    TPartnerRecord record = m_record;
    for (QString TPartnerRecord::*text : {&TPartnerRecord::Name, &TPartnerRecord::INN, &TPartnerRecord::OKPO})
        record.*text = (record.*text).trimmed();
    m_roles.store(record);
    return record;
}

void CustomerCard::updateControls()
{
    const TPartnerRecord now = record();
    const auto content = [](const TPartnerRecord &r) { return std::tie(r.Name, r.INN, r.OKPO, r.Status); };
    okButton->setEnabled(!now.Name.isEmpty() && now.hasRole() && content(now) != content(m_before));
}
