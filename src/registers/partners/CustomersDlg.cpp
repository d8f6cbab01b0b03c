#include "CustomersDlg.h"

#include "CustomerCard.h"
#include "ImportCard.h"
#include "ImportFile.h"

#include "widgets/FileDialog.h"
#include "widgets/MsgUtils.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

QList<ListView::Column> columns(int activity)
{
    QList<ListView::Column> columns{{u"Название"_s}};
    for (int role = 1; role <= RoleChecks::Count; ++role)
        columns << ListView::Column{.caption = RoleChecks::caption(activity, role).remove(u'&'),
            .longest = u"потребитель"_s,
            .alignment = Qt::AlignHCenter};
    return columns;
}

ListView::Row row(const TPartnerRecord *record)
{
    if (!record)
        return {{u"Прочие контрагенты"_s}};
    QStringList cells(record->Name);
    for (int role = 1; role <= RoleChecks::Count; ++role)
        cells << (record->hasStatus(role) ? u"✓"_s : QString());
    return {cells};
}

// Only the first problems, so that the message box fits the screen.
QString summary(const QStringList &problems)
{
    constexpr int Most = 15;
    const QString text = problems.mid(0, Most).join(u'\n');
    return problems.size() <= Most ? text : text + u"\n... и еще строк: %1"_s.arg(problems.size() - Most);
}

} // namespace

TfmCustomersDlg::TfmCustomersDlg(const TSelectCustomers &request, bool viewOnly, QWidget *parent) :
    Dialog(u"Формирование списка контрагентов"_s, parent),
    m_activity(request.EntType),
    m_edits(!viewOnly && request.EntNum > 0 && request.PartnerList),
    m_partners(request.PartnerList ? *request.PartnerList : TPartnersList()),
    m_list(new ListView(columns(request.EntType)))
{
    const auto fits = [this](int index, const QString &sought) {
        return row(m_shown[std::size_t(index)]).cells[0].contains(sought, Qt::CaseInsensitive);
    };
    addFields()->add(u"&Найти:"_s, m_list->addSearch(fits, [this] { m_list->setFocus(); }));
    add(m_list);
    connect(m_list, &ListView::moved, this, [this] { guarded([this] { updateControls(); }); });
    if (m_edits) {
        addButton(u"&Добавить..."_s, {}, [this] {
            CustomerCard card({}, m_activity, this);
            if (card.run())
                listWith(enlist(card.record()));
        });
        m_change = addButton(u"&Изменить..."_s, {}, [this] { change(); });
        m_remove =
            addButton(u"&Удалить..."_s, u"Удалить можно того, кто в варианте не используется"_s, [this] { remove(); });
        addButton(u"И&мпорт..."_s, u"Добавить контрагентов из файла"_s, [this] { ImportCustomers(); });
        connect(m_list, &ListView::chosen, m_change, &QPushButton::click);
    } else {
        okButton->hide();
        okButton->setEnabled(false);
        cancelButton->setText(u"&Закрыть"_s);
        cancelButton->setDefault(true);
    }
    constexpr int HelpTopic = 11019;
    setHelp(HelpTopic);
    m_partners.SetSorted(true);
    list();
    m_list->setCurrent(0);
    resize(720, 480);
}

void TfmCustomersDlg::list()
{
    m_shown.clear();
    for (int index = 0; index < m_partners.Count(); ++index) {
        TPartnerRecord &record = m_partners.Items(index);
        if (record.ID > TPartnerRecord::OthersID && !record.hasStatus(TPartnerRecord::Removed))
            m_shown.push_back(&record);
    }
    m_shown.push_back(nullptr);
    std::vector<ListView::Row> rows;
    std::transform(m_shown.begin(), m_shown.end(), std::back_inserter(rows), row);
    m_list->setRows(rows);
}

void TfmCustomersDlg::listWith(int id)
{
    list();
    const auto found = std::find(m_shown.begin(), m_shown.end(), m_partners.FindByID(id));
    m_list->setCurrent(int(found - m_shown.begin()));
}

TPartnerRecord *TfmCustomersDlg::current() const
{
    return m_list->current() < 0 ? nullptr : m_shown[std::size_t(m_list->current())];
}

void TfmCustomersDlg::updateControls()
{
    if (!m_edits)
        return;
    m_change->setEnabled(current());
    m_remove->setEnabled(current() && current()->UseCountTotal() == 0);
}

int TfmCustomersDlg::enlist(TPartnerRecord record)
{
    record.ID = std::max(1, m_partners.Count()); // 0 is the entry for the others
    while (m_partners.FindByID(record.ID))
        ++record.ID;
    record.SetStatusBit(TPartnerRecord::Added, true);
    m_partners.Add(record);
    return record.ID;
}

void TfmCustomersDlg::change()
{
    CustomerCard card(*current(), m_activity, this);
    if (!card.run())
        return;
    *current() = card.record();
    current()->SetStatusBit(TPartnerRecord::Renamed, true);
    const int id = current()->ID;
    m_partners.Sort();
    listWith(id);
}

void TfmCustomersDlg::remove()
{
    if (!ConfirmYesNo(u"Вы уверены, что хотите удалить \"%1\" из списка контрагентов варианта?"_s.arg(current()->Name)))
        return;
    const int index = m_list->current();
    current()->SetStatusBit(TPartnerRecord::Removed, true);
    list();
    m_list->setCurrentNear(index);
}

void TfmCustomersDlg::ImportCustomers()
{
    const QString path = FileDialog(this, {}, {}, u"Список контрагентов (*.csm);;Все файлы (*)"_s).ask();
    if (path.isEmpty())
        return;
    const TImportFile file = TImportFile::Open(path);
    QStringList problems = file.problems;
    TPartnersList fresh; // a file may be read again after it has grown
    for (const TImportFile::Customer &customer : file.customers) {
        const auto hasName = [&](const TPartnerRecord *record) {
            return record && compareTexts(record->Name, customer.Alias) == 0;
        };
        if (std::any_of(m_shown.begin(), m_shown.end(), hasName) || fresh.Find(customer.Alias).found)
            problems << u"Контрагент \"%1\" уже есть в списке (строка %2)"_s.arg(
                customer.Alias, QString::number(customer.line));
        else
            fresh.Add({.Name = customer.Alias, .INN = customer.INN, .OKPO = customer.OKPO});
    }
    if (fresh.Count() == 0)
        problems.prepend(u"Новых контрагентов в файле нет"_s);
    if (!problems.isEmpty())
        ShowWarning(summary(problems));
    if (fresh.Count() == 0)
        return;
    ImportCard card(fresh.Count(), m_activity, this);
    if (!card.run())
        return;
    int first = 0;
    for (int index = 0; index < fresh.Count(); ++index) {
        fresh.Items(index).Status = card.record().Status;
        const int id = enlist(fresh.Items(index));
        first = first > 0 ? first : id;
    }
    listWith(first);
}

void TfmCustomersDlg::store(TPartnersList &list) const
{
    for (int index = 0; index < m_partners.Count(); ++index) {
        const TPartnerRecord &record = m_partners.Items(index);
        if (TPartnerRecord *known = list.FindByID(record.ID))
            *known = record;
        else if (!record.hasStatus(TPartnerRecord::Removed))
            list.Add(record);
    }
    list.Sort();
}
