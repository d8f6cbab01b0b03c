#include "InsertItemForm.h"

#include <QComboBox>
#include <QPushButton>

using namespace Qt::StringLiterals;

TInsertItemForm::TInsertItemForm(TVyrItem &parent, QWidget *window, const InsertRules &rules) :
    Dialog(u"Добавление статьи"_s, window), m_rules(rules), m_places(rules.places(parent)), m_name(new QComboBox)
{
    addText(u"Введите название новой статьи или выберите статью из выпадающего списка."_s);
    m_name->setMinimumContentsLength(45);
    QList<Fields::Option> places;
    for (const TVyrItem *place : m_places)
        places.append({int(places.size()), place->GetName()});
    Fields *f = addFields();
    f->add(u"&Название статьи:"_s, m_name);
    f->choice(u"&Вставить в статью:"_s, m_place, places);
    connect(m_name, &QComboBox::currentTextChanged, this, [this] { okButton->setEnabled(!name().isEmpty()); });
}

void TInsertItemForm::fillNames()
{
    m_restorable = m_rules.restorable(parentRow());
    const QString proposal = m_rules.proposeName(parentRow());
    m_name->clear();
    m_name->setEditable(!proposal.isEmpty());
    if (!proposal.isEmpty())
        m_name->addItem(proposal);
    for (const TVyrItem *row : m_restorable)
        m_name->addItem(row->GetName());
    if (QLineEdit *edit = m_name->lineEdit())
        edit->setMaxLength(255), edit->selectAll();
    m_name->setEnabled(m_name->count() > 0);
    m_name->setFocus();
}

void TInsertItemForm::updateControls()
{
    if (std::exchange(m_listed, m_place) != m_place)
        fillNames();
    okButton->setEnabled(m_name->isEnabled());
}

QString TInsertItemForm::name() const { return m_name->currentText().simplified(); }

TVyrItem *TInsertItemForm::restored() const
{
    const auto found = std::find_if(m_restorable.begin(), m_restorable.end(),
        [this](const TVyrItem *row) { return row->GetName() == m_name->currentText(); });
    return found == m_restorable.end() ? nullptr : *found;
}

bool TInsertItemForm::mayClose(bool confirmed)
{
    return !confirmed || !name().isEmpty() || refuse(m_name, u"Название статьи обязательно должно быть задано!"_s);
}
