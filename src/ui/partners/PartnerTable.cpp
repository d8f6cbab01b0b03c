#include "PartnerTable.h"

#include "PartnerCommands.h"

#include "model/objects/Family.h"
#include "ui/economy/EcoTables.h"

using namespace Qt::StringLiterals;

namespace {

struct PartnerWords {
    QString heading; // "Покупатели"
    QString ofOne, ofAll; // "покупателя", "покупателей"
    QString values; // what the lines of a money unit hold
};

PartnerWords partnerWords(const TVyrItem &owner, int group)
{
    if (group != RowGroup::Customers)
        return {u"Поставщики"_s, u"поставщика"_s, u"поставщиков"_s, u"в"_s};
    if (owner.variant()->GetEntType() == Activity::Services)
        return {u"Потребители"_s, u"потребителя"_s, u"потребителей"_s, u"выручка в"_s};
    return {u"Покупатели"_s, u"покупателя"_s, u"покупателей"_s, u"выручка в"_s};
}

void addOwnUnitLines(
    TableSpec &table, TCustomerItem &row, const std::vector<PartnerColumn> &columns, const QString &values)
{
    RowRule name = totalLine(row), converted = name, own = name;
    name.nameAlone = true;
    converted.caption = u"а) %1 %2"_s.arg(values, row.variant()->GetMoneyUnitCaption());
    converted.editable = never;
    own.caption = u"б) %1 %2"_s.arg(values, row.moneyUnit().caption());
    own.scale = row.moneyUnit().scale;
    for (const PartnerColumn &column : columns)
        own.codes.emplace_back(column.ownCode);
    converted.level = own.level = 1;
    table.rows.insert(table.rows.end(), {name, converted, own});
}

} // namespace

TableSpec byPartner(TVyrItem &owner, int group, const std::vector<PartnerColumn> &columns)
{
    const PartnerWords words = partnerWords(owner, group);
    TableSpec t = oneColumn(owner, words.heading);
    t.features = {};
    t.look = [&owner](const TVyrItem &row, const Cell &) {
        const bool isTotal = &row == &owner;
        return RowLook{
            .name = row.GetName(), .ink = isTotal ? CellLook::Ink::Heading : CellLook::Ink::Plain, .bold = isTotal};
    };
    t.columns.clear();
    for (const PartnerColumn &column : columns)
        t.columns.push_back({.caption = column.caption, .code = column.code, .editable = column.editable});

    t.rows.clear();
    const bool showsMoney = columns.front().ownCode != columns.front().code;
    for (TCustomerItem *row : partnerLinksOf(owner, group)->rows()) {
        if (showsMoney && row->hasOwnMoneyUnit())
            addOwnUnitLines(t, *row, columns, words.values);
        else
            t.rows.push_back(totalLine(*row));
    }
    t.menu = QList{changesPartner(words.ofOne), gap(), copiesBetweenPartners()} + t.menu;
    return t;
}

void addPartnerChoice(TableSpec &table, const TVyrItem &owner, int group)
{
    const PartnerWords words = partnerWords(owner, group);
    ViewButton choice = choosesPartners(group, words.ofAll);
    table.menu.prepend(choice);
    table.menu.insert(2, deletesPartner(words.ofAll));
    choice.text = words.heading;
    table.buttons.prepend(choice);
    table.dragging = reordersPartners();
}
