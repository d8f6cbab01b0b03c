#include "AddUserSt.h"

#include "model/families/Family.h"
#include "model/names/StatementRows.h"
#include "model/statements/FinLocalItems.h"
#include "ui/dialogs/InsertRow.h"

#include <QComboBox>

using namespace Qt::StringLiterals;

QString refusalOfRowName(const TFinLocalInpItem &parent, int period, const QString &name)
{
    if (name.isEmpty())
        return u"Название статьи обязательно должно быть задано!"_s;
    const auto rows = parent.subRows(period);
    const bool taken = std::any_of(
        rows.begin(), rows.end(), [&](const TFinLocalInpItem *row) { return row->GetFinItemName(period) == name; });
    // The form of 2011 has this row itself, also where that of the period does not.
    const bool isReserved =
        parent.id() == key(BalanceLine::OtherNonCurrent).id() && name == u"незавершенное строительство";
    return taken || isReserved ? u"Статья с таким названием уже есть в варианте!"_s : QString();
}

TAddUserStDlg::TAddUserStDlg(std::vector<TFinLocalInpItem *> lines, int period, QWidget *window) :
    Dialog(u"Добавление статьи"_s, window), m_lines(std::move(lines)), m_period(period), m_name(new QComboBox)
{
    addText(u"Введите название новой статьи или выберите статью из выпадающего списка."_s);
    m_name->setLineEdit(new TextEdit(255));
    m_name->setCompleter(nullptr); // it would end a typed name with that of another row
    m_name->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    m_name->setMinimumContentsLength(45);
    Fields *f = addFields();
    if (m_lines.size() == 1)
        f->shown(u"Вставить в статью:"_s, line().GetFinItemName(period));
    f->add(u"&Название статьи:"_s, m_name);
    if (m_lines.size() == 1)
        return;
    QList<Fields::Option> options;
    for (const TFinLocalInpItem *each : m_lines)
        options.append({int(options.size()), each->GetFinItemName(period)});
    addPlaceChoice(*f, m_line, options);
}

void TAddUserStDlg::updateControls()
{
    if (std::exchange(m_namesOf, m_line) == m_line)
        return;
    const QString typed = m_name->currentText();
    m_name->clear();
    for (const TVyrItem *foreseen : line().master().branches()) {
        if (!line().GetFamily()->FindItem(foreseen->id()))
            m_name->addItem(static_cast<const TFinGlobalInpItem *>(foreseen)->GetItemName(line().edition(m_period)));
    }
    m_name->setCurrentText(typed);
}

QString TAddUserStDlg::name() const { return m_name->currentText().trimmed(); }

bool TAddUserStDlg::mayClose(bool confirmed)
{
    const QString why = confirmed ? refusalOfRowName(line(), m_period, name()) : QString();
    return why.isEmpty() || refuse(m_name, why);
}
