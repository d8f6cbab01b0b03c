#include "ImportCard.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

ImportCard::ImportCard(int count, int activity, QWidget *parent) : Dialog(u"Импорт контрагентов"_s, parent)
{
    Fields *f = addFields();
    f->shown(u"Новых контрагентов в файле:"_s, QString::number(count));
    m_roles.add(f, activity, m_record);
}

void ImportCard::updateControls()
{
    m_roles.store(m_record);
    okButton->setEnabled(m_record.hasRole());
}
