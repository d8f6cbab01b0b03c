#include "RenameItemForm.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

TRenameItemForm::TRenameItemForm(
    const QString &caption, const QString &name, int longest, QWidget *parent, Refusal refusal) :
    Dialog(caption, parent), m_name(name), m_refusal(std::move(refusal))
{
    m_edit = addFields()->text(u"&Название статьи:"_s, m_name, longest);
}

void TRenameItemForm::updateControls() { okButton->setEnabled(!name().isEmpty()); }

bool TRenameItemForm::mayClose(bool confirmed)
{
    const QString why = confirmed && m_refusal ? m_refusal(name()) : QString();
    return why.isEmpty() || refuse(m_edit, why);
}
