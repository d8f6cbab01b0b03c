#include "CustomersDlg.h"

#include "CustomerCard.h"
#include "ImportCard.h"
#include "ImportFile.h"

#include "base/Error.h"
#include "base/libraries/PartnerConsts.h"
#include "widgets/FileDialog.h"
#include "widgets/MsgUtils.h"

#include <QPushButton>

#include <set>
#include <unordered_map>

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
            if (!card.run())
                return;
            TPartnersList added;
            added.Add(card.record());
            listWith(enlist(added));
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

void TfmCustomersDlg::requireRoom(int moreRoles) const
{
    constexpr int Most = PartnerConsts::LastIdent - PartnerConsts::FirstIdent + 1;
    int roles = moreRoles;
    for (const TPartnerRecord *record : m_shown)
        roles += record ? record->roleCount() : 0;
    if (moreRoles > 0 && roles > Most)
        throw Error(u"Список контрагентов не изменен. В варианте может быть не больше %1 статусов контрагентов, "
                    "а их стало бы %2."_s.arg(Most)
                        .arg(roles));
}

int TfmCustomersDlg::enlist(const TPartnersList &added)
{
    int roles = 0;
    for (int index = 0; index < added.Count(); ++index)
        roles += added.Items(index).roleCount();
    requireRoom(roles);
    std::set<int> taken{TPartnerRecord::OthersID};
    for (int index = 0; index < m_partners.Count(); ++index)
        taken.insert(m_partners.Items(index).ID);
    int id = m_partners.Count(), first = 0;
    for (int index = 0; index < added.Count(); ++index) {
        while (!taken.insert(id).second)
            ++id;
        first = first > 0 ? first : id;
        TPartnerRecord record = added.Items(index);
        record.ID = id;
        record.SetStatusBit(TPartnerRecord::Added, true);
        m_partners.Add(record);
    }
    return first;
}

void TfmCustomersDlg::change()
{
    CustomerCard card(*current(), m_activity, this);
    if (!card.run())
        return;
    requireRoom(card.record().roleCount() - current()->roleCount());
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
    const auto standsBefore = [](const QString &one, const QString &other) { return compareTexts(one, other) < 0; };
    std::set<QString, decltype(standsBefore)> names(standsBefore);
    for (const TPartnerRecord *record : m_shown) {
        if (record)
            names.insert(record->Name);
    }
    TPartnersList fresh; // a file may be read again after it has grown
    for (const TImportFile::Customer &customer : file.customers) {
        if (!names.insert(customer.Alias).second)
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
    for (int index = 0; index < fresh.Count(); ++index)
        fresh.Items(index).Status = card.record().Status;
    listWith(enlist(fresh));
}

void TfmCustomersDlg::store(TPartnersList &list) const
{
    std::unordered_map<int, TPartnerRecord *> known;
    for (int index = 0; index < list.Count(); ++index)
        known.emplace(list.Items(index).ID, &list.Items(index));
    for (int index = 0; index < m_partners.Count(); ++index) {
        const TPartnerRecord &record = m_partners.Items(index);
        if (const auto found = known.find(record.ID); found != known.end())
            *found->second = record;
        else if (!record.hasStatus(TPartnerRecord::Removed))
            list.Add(record);
    }
    list.Sort();
}
