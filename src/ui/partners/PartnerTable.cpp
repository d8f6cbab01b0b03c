#include "PartnerTable.h"

#include "PartnerCommands.h"

#include "model/families/Family.h"
#include "ui/economy/EcoTables.h"
#include "ui/views/GraphicReflexList.h"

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
    name.codes = NoValues;
    converted.caption = u"а) %1 %2"_s.arg(values, row.variant()->GetMoneyUnitCaption());
    converted.editable = never;
    own.caption = u"б) %1 %2"_s.arg(values, row.moneyUnit().caption());
    own.scale = row.moneyUnit().scale;
    for (const PartnerColumn &column : columns)
        own.codes.emplace_back(column.ownCode);
    converted.level = own.level = 1;
    table.rows.insert(table.rows.end(), {name, converted, own});
}

// Series are named after their partners. The axis tells the column and its unit.
void completePartnerChart(TGraphicReflexList &chart, const TVyrItem &owner, const std::vector<PartnerColumn> &columns)
{
    QString money = owner.variant()->GetMoneyUnitCaption();
    for (TGraphicReflector &series : chart.series) {
        if (series.row() == &owner)
            continue;
        const TCustomerItem &row = partnerRow(*series.row());
        const auto column = std::ranges::find(columns, series.code, &PartnerColumn::ownCode);
        const bool isWholeRow = std::size_t(chart.valueColumn) >= columns.size();
        (isWholeRow ? chart.title : series.caption) = row.GetName();
        if (column == columns.end() || column->code == column->ownCode)
            continue;
        series.OnGetData = [&series, scale = row.moneyUnit().scale](int period) {
            return series.row() ? series.row()->GetData(period, series.code).inUnits(scale) : Fixed();
        };
        money = row.moneyUnit().caption();
        chart.money = false;
    }
    const Kind kind = chart.series.front().kind;
    const QString unit = owner.GetUnitName();
    chart.money = chart.money && kind != Kind::Quantity;
    chart.axisCaption = kind == Kind::Quantity   ? unit
        : kind == Kind::Price && !unit.isEmpty() ? money + u" / "_s + unit
                                                 : money;
}

} // namespace

decltype(TableSpec::look) partnerLook(const TVyrItem &owner)
{
    return [&owner](const TVyrItem &row, const Cell &) { return plainOrHeading(row, &row == &owner); };
}

TableSpec byPartner(TVyrItem &owner, int group, const std::vector<PartnerColumn> &columns)
{
    const PartnerWords words = partnerWords(owner, group);
    TableSpec t = oneColumn(owner, words.heading);
    t.features = Feature::Charts;
    t.chart.complete = [&owner, columns](TGraphicReflexList &chart) { completePartnerChart(chart, owner, columns); };
    t.look = partnerLook(owner);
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
    t.entry.explain([columns](const TVyrItem &row, const Cell &cell) {
        const auto isConverted = [code = cell.code](const PartnerColumn &column) {
            return column.ownCode != column.code && (code == column.code || code == Cell::Name);
        };
        const auto *partner = dynamic_cast<const TCustomerItem *>(&row);
        const bool standsBelow = partner && partner->hasOwnMoneyUnit() && std::ranges::any_of(columns, isConverted);
        return standsBelow ? u"Заполняется в строках ниже"_s : QString();
    });
    t.menu = QList{changesPartner(words.ofOne), gap(), copiesBetweenPartners()} + t.menu;
    return t;
}

void entitleChart(TableSpec &table, const QString &words)
{
    const TVyrItem &owner = *table.head->from;
    table.chart.complete = [complete = table.chart.complete, &owner, words](TGraphicReflexList &chart) {
        complete(chart);
        QStringList axis = {chart.title, chart.axisCaption};
        axis.removeAll(QString());
        chart.axisCaption = axis.join(u", "_s);
        chart.title = u"%1 \"%2\""_s.arg(words, owner.GetName());
    };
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
