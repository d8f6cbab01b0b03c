#include "EcoTables.h"

#include "EcoCharts.h"

#include "model/economy/EcoCode.h"
#include "model/names/EcoFlag.h"
#include "model/variant/Project.h"
#include "ui/views/PrimaryGridForm.h"

using namespace Qt::StringLiterals;

namespace {

TableSpec tableUnder(TVyrItem &root, const QString &nameCaption, const QString &total)
{
    TableSpec t{.family = root.GetFamily()->GetFamilyNo()};
    if (!nameCaption.isEmpty())
        t.nameCaption = nameCaption;
    t.head = totalLine(root, total);
    t.rows = {{.from = &root}};
    t.features = Feature::Outline;
    t.menu = dataCommands();
    return t;
}

// An imported row takes its quantity from its source.
bool storableQuantity(const TVyrItem &row, const Cell &cell)
{
    return storable(row, cell) && !(cell.code == EcoCode::Quantity && row.importKey());
}

RowRule codeLine(TVyrItem &item, const CodeLine &line)
{
    return {.from = &item,
        .take = Take::Row,
        .caption = line.caption,
        .codes = {line.code},
        .editable = line.editable ? always : never};
}

} // namespace

RowRule totalLine(TVyrItem &row, const QString &caption)
{
    return {.from = &row, .take = Take::Row, .caption = caption};
}

void dropCommand(TableSpec &table, const ViewButton &command)
{
    table.menu.removeIf([&command](const ViewButton &present) { return present.text == command.text; });
}

void setCodes(std::vector<SubColumn> &columns, const std::vector<RowInt> &codes)
{
    for (std::size_t i = 0; i < codes.size(); ++i)
        columns[i].code = codes[i];
}

void showQuantityOnly(TableSpec &table, int enteredIn)
{
    SubColumn &quantity = table.columns[EcoColumn::Quantity];
    quantity.editable = never;
    quantity.stress = SubColumn::Stress::Quiet;
    quantity.enteredIn = enteredIn;
}

SubColumn quantityColumn(const QString &caption, RowInt code)
{
    return {.caption = caption,
        .code = [code](const TVyrItem &row) { return row.HasEcoFlag(EcoFlag::CommonUnit) ? code(row) : Cell::Name; },
        .kind = Kind::Quantity};
}

TableSpec oneColumn(TVyrItem &root, const QString &nameCaption, const QString &total)
{
    TableSpec t = tableUnder(root, nameCaption, total);
    t.columns = {{.code = EcoCode::Sum}};
    return t;
}

TableSpec threeFactors(TVyrItem &root, const QString &nameCaption, const QString &total)
{
    TableSpec t = tableUnder(root, nameCaption, total);
    t.columns = {{u"Стоимость"_s, EcoCode::Sum}, {u"Количество"_s, EcoCode::Quantity, storableQuantity},
        {u"Цена"_s, EcoCode::Price}};
    t.factors = Factors();
    t.chart.complete = nameUnits;
    return t;
}

TableSpec quantities(TVyrItem &root, const QString &nameCaption, const QString &total, std::vector<SubColumn> columns)
{
    TableSpec t = tableUnder(root, nameCaption, total);
    t.columns = std::move(columns);
    t.features |= Feature::UnitColumn;
    return t;
}

TableSpec openingValues(
    TVyrItem &root, const QString &nameCaption, const QString &total, std::vector<SubColumn> columns)
{
    TableSpec t = tableUnder(root, nameCaption, total);
    t.periods = Periods::Opening;
    t.columns = std::move(columns);
    t.menu.clear(); // there are no other periods to copy to
    t.exported.landscapeAllowed = false;
    return t;
}

TableSpec itemCodes(TVyrItem &item, const std::vector<CodeLine> &lines, const std::optional<CodeLine> &total)
{
    TableSpec t = tableUnder(item, {}, {});
    t.head->codes = NoValues;
    t.columns = {{.kind = Kind::Money}};
    t.features = {};
    t.rows.clear();
    for (const CodeLine &line : lines)
        t.rows.push_back(codeLine(item, line));
    if (total)
        t.foot = {codeLine(item, *total)};
    t.look = [](const TVyrItem &row, const Cell &) { return RowLook{.name = row.GetName()}; };
    return t;
}
