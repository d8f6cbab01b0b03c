#include "RenameItemForm.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

TRenameItemForm::TRenameItemForm(const QString &name, QWidget *parent) :
    Dialog(u"Переименование статьи"_s, parent), m_name(name)
{
    addFields()->text(u"&Название статьи:"_s, m_name, 255);
}

void TRenameItemForm::updateControls() { okButton->setEnabled(!name().isEmpty()); }
