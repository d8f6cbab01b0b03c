#include "SelectCustomerDlg.h"

#include "base/libraries/PartnerConsts.h"
#include "base/libraries/ProjectCreateStruct.h"
#include "widgets/MsgUtils.h"

#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {

struct Wording {
    QString caption, heading, chosen, available;
};

Wording wording(const TSelectCustomersForItem &r)
{
    const auto title = [&](const QString &whom) { return u"Формирование списка %1 \"%2\""_s.arg(whom, r.ItemName); };
    const bool serves = r.ItemEntType == ProjectCreateStruct::Services,
               trades = r.ItemEntType == ProjectCreateStruct::Trade;
    if (r.ItemGroup == TSelectCustomersForItem::DebtsOfEnterprise)
        return {r.ItemName + u". Формирование списка кредиторов"_s, u"Кредиторы"_s, u"кредиторы:"_s, u"поставщики:"_s};
    if (r.ItemGroup == TSelectCustomersForItem::DebtsToEnterprise)
        return {r.ItemName + u". Формирование списка дебиторов"_s, u"Дебиторы"_s, u"дебиторы:"_s, u"покупатели:"_s};
    const int role = r.role();
    if (role == TPartnerRecord::Buyer && serves)
        return {title(u"потребителей услуг"_s), u"Потребители услуг"_s, u"потребители:"_s, u"потребители:"_s};
    if (role == TPartnerRecord::Buyer)
        return {title(trades ? u"покупателей товара"_s : u"покупателей продукции"_s),
            trades ? u"Покупатели товара"_s : u"Покупатели продукции"_s, u"покупатели:"_s, u"покупатели:"_s};
    if (role == TPartnerRecord::ResourceSupplier)
        return {title(trades ? u"поставщиков товара"_s : u"поставщиков ресурса"_s),
            trades ? u"Поставщики товара"_s : u"Поставщики ресурса"_s, u"поставщики:"_s, u"поставщики:"_s};
    return {title(u"поставщиков"_s), u"Поставщики"_s, u"поставщики:"_s, u"поставщики:"_s};
}

template<class List> auto withId(List &list, int id)
{
    return std::find_if(
        list.begin(), list.end(), [id](const TPartnerSelRec &record) { return record.PartnerID == id; });
}

std::vector<ListView::Row> rows(const RecordList &records)
{
    std::vector<ListView::Row> rows;
    for (const TPartnerSelRec &record : records)
        rows.push_back({{record.PartnerName}});
    return rows;
}

} // namespace

TfmSelectCustomer::TfmSelectCustomer(
    const TSelectCustomersForItem &request, const RecordList &chosen, QWidget *parent) :
    Dialog(wording(request).caption, parent),
    m_partners(request.PartnerList ? *request.PartnerList : TPartnersList()),
    m_role(request.role()),
    m_others(PartnerConsts::others(request.ItemEntType, m_role)),
    m_chosen(chosen),
    m_left(new ListView({{u"Название"_s}})),
    m_right(new ListView({{u"Название"_s}}))
{
    const Wording words = wording(request);
    const auto fits = [this](int row, const QString &sought) {
        return m_available[std::size_t(row)].PartnerName.contains(sought, Qt::CaseInsensitive);
    };
    const auto chooseFound = [this] {
        const int index = m_left->current();
        m_choose->click();
        m_search->clear(); // for the next name, or for Enter to confirm
        m_left->setCurrentNear(index);
    };
    m_search = m_left->addSearch(fits, chooseFound);
    Fields *fields = addFields();
    fields->heading(words.heading);
    fields->add(u"&Найти:"_s, m_search);

    addLists(words.available, words.chosen);
    m_left->setPlaceholder(u"Других нет. Их добавляют в меню \"Справочники\", \"Контрагенты\"."_s);
    connect(m_left, &ListView::moved, this, &TfmSelectCustomer::updateControls);
    connect(m_right, &ListView::moved, this, &TfmSelectCustomer::updateControls);
    connect(m_left, &ListView::chosen, m_choose, &QPushButton::click);
    connect(m_right, &ListView::chosen, m_dismiss, &QPushButton::click);
    constexpr int HelpTopic = 70245;
    setHelp(HelpTopic);

    list();
    m_left->setCurrentNear(0);
    m_right->setCurrentNear(0);
    m_nothingToDecide = m_available.empty() && m_chosen.size() < 2;
    if (m_available.empty())
        m_right->setFocus();
    resize(760, 480);
}

void TfmSelectCustomer::addLists(const QString &available, const QString &chosen)
{
    auto *lists = new QHBoxLayout;
    lists->setSpacing(12);
    const auto addList = [lists](const QString &label, ListView *list) {
        auto *name = new QLabel(label);
        name->setBuddy(list);
        list->setHeaderHidden(true);
        auto *column = new QVBoxLayout;
        column->setSpacing(4);
        column->addWidget(name);
        column->addWidget(list);
        lists->addLayout(column, 1);
    };
    auto *moves = new QVBoxLayout;
    const auto moveButton = [this, moves](const QString &text, void (TfmSelectCustomer::*action)()) {
        auto *button = new QPushButton(text);
        button->setFocusPolicy(Qt::TabFocus); // a click leaves the focus in the lists
        connect(button, &QPushButton::clicked, this, [this, action] { guarded([&] { (this->*action)(); }); });
        moves->addWidget(button);
        return button;
    };
    addList(u"Д&оступные "_s + available, m_left);
    moves->addStretch(1);
    m_choose = moveButton(u"Добавить"_s, &TfmSelectCustomer::choose);
    m_chooseAll = moveButton(u"Добавить все"_s, &TfmSelectCustomer::chooseAll);
    m_dismiss = moveButton(u"Исключить"_s, &TfmSelectCustomer::dismiss);
    moves->addStretch(1);
    lists->addLayout(moves);
    addList(u"&Выбранные "_s + chosen, m_right);
    add(lists);
}

void TfmSelectCustomer::list()
{
    m_available.clear();
    for (int index = 0; index < m_partners.Count(); ++index) {
        const TPartnerRecord &record = m_partners.Items(index);
        const bool isOffered = record.hasStatus(m_role) && !record.hasStatus(TPartnerRecord::Removed);
        if (isOffered && withId(m_chosen, record.ID) == m_chosen.end())
            m_available.push_back({.PartnerID = record.ID,
                .PartnerName = record.ID == TPartnerRecord::OthersID ? m_others : record.Name});
    }
    std::stable_sort(m_chosen.begin(), m_chosen.end(),
        [](const auto &a, const auto &b) { return compareTexts(a.PartnerName, b.PartnerName) < 0; });
    if (m_available.empty())
        m_search->clear();
    m_left->setRows(rows(m_available));
    m_right->setRows(rows(m_chosen));
}

void TfmSelectCustomer::updateControls()
{
    m_search->setEnabled(!m_available.empty());
    m_choose->setEnabled(m_left->current() >= 0);
    m_chooseAll->setEnabled(m_left->current() >= 0);
    m_dismiss->setEnabled(m_right->current() >= 0 && m_chosen.size() > 1); // the last one stays
    okButton->setEnabled(!m_nothingToDecide);
}

void TfmSelectCustomer::choose()
{
    const int index = m_left->current();
    const TPartnerSelRec added = m_available[std::size_t(index)];
    m_chosen.push_back(added);
    list();
    m_left->setCurrentNear(index);
    m_right->setCurrent(int(withId(m_chosen, added.PartnerID) - m_chosen.begin()));
}

void TfmSelectCustomer::chooseAll()
{
    for (std::size_t index = 0; index < m_available.size(); ++index) {
        if (!m_left->isRowHidden(int(index), {})) // by the search
            m_chosen.push_back(m_available[index]);
    }
    list();
    m_left->setCurrentNear(0);
    m_right->setCurrentNear(0);
}

void TfmSelectCustomer::dismiss()
{
    const int index = m_right->current(), id = m_chosen[std::size_t(index)].PartnerID;
    m_chosen.erase(m_chosen.begin() + index);
    list();
    m_right->setCurrentNear(index);
    const auto back = withId(m_available, id); // not there if it has lost the role since
    m_left->setCurrent(back == m_available.end() ? -1 : int(back - m_available.begin()));
}

void TfmSelectCustomer::store(RecordList &chosen) const
{
    std::erase_if(
        chosen, [this](const TPartnerSelRec &record) { return withId(m_chosen, record.PartnerID) == m_chosen.end(); });
    for (const TPartnerSelRec &record : m_chosen) {
        const auto known = withId(chosen, record.PartnerID);
        const QString name = record.PartnerName.left(TPartnerSelRec::LongestName);
        if (known == chosen.end())
            chosen.push_back({.PartnerID = record.PartnerID, .PartnerName = name});
        else
            known->PartnerName = name;
    }
}
