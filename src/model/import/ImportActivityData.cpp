#include "EcoImport.h"
#include "Importers.h"

#include "model/economy/resources/MaterialCodes.h"
#include "model/economy/revenue/GoodsItem.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/names/Groups.h"
#include "model/names/ProfitRows.h"

#include <QScopeGuard>

namespace {

// Where one field of a line is stored.
struct FieldValue {
    int field = 0; // 0: none, since the code stands there
    int code = 0;
    bool isMoney = false; // in the money unit of the file
    bool mustBeLast = false;
};

constexpr FieldValue sumIn(int field, int code) { return {field, code, true}; }
constexpr FieldValue quantityIn(int field, int code) { return {field, code, false}; }

// A section whose lines give the values of a row in the period of their block.
struct ValueSection {
    enum Moment { During, AtStart, AtFirstStart };

    QStringView name;
    Among rows;
    int leastFields, mostFields;
    FieldValue values[3]; // quantities first, so that a price follows from the sum
    Moment moment = During;
};

namespace FedValues {

constexpr int Any = FedLine::AnyNumber;
constexpr FieldValue sum = sumIn(1, EcoCode::Sum), quantity = quantityIn(2, EcoCode::Quantity);

constexpr ValueSection sales = {u"Реализация", Among::Sold, 2, Any, {quantity, sum}};
constexpr ValueSection resources = {u"Ресурсы", Among::Resources, 2, Any, {sum}};
constexpr ValueSection wages = {u"ФЗП", Among::Staff, 2, Any, {quantity, sum}};
constexpr ValueSection costs = {u"Затраты", Among::Costs, 2, 2, {sum}};

constexpr ValueSection ofIndustry[] = {
    {u"Производство", Among::Sold, 2, 2, {quantityIn(1, ProductCode::Produced)}},
    sales,
    {u"Продукция_Запасы", Among::Sold, 3, 3, {quantityIn(2, ProductCode::Stock)}, ValueSection::AtFirstStart},
    {u"Приобретение", Among::Materials, 2, Any,
        {quantityIn(2, Material::BoughtQuantity), sumIn(1, Material::BoughtSum)}},
    {u"Ресурсы", Among::Materials, 2, Any, {quantity, sum}},
    {u"МР_реализация", Among::Materials, 2, Any,
        {quantityIn(2, Material::SoldQuantity), sumIn(1, Material::SoldAtCost)}},
    {u"Ресурсы_Запасы", Among::Materials, 2, Any,
        {quantityIn(2, Material::StockQuantity), sumIn(1, Material::StockSum)}, ValueSection::AtFirstStart},
    wages,
    costs,
};
constexpr ValueSection ofTrade[] = {
    {u"Склад", Among::Sold, 2, 2, {quantityIn(1, GoodsCode::Stock)}, ValueSection::AtStart},
    {u"Товары_Закупка", Among::Sold, 2, 2, {quantityIn(1, GoodsCode::BoughtQuantity)}},
    {u"Товары_Реализация", Among::Sold, 2, Any,
        {quantity, {.field = 3, .code = GoodsCode::PurchaseSum, .isMoney = true, .mustBeLast = true}, sum}},
    wages,
    costs,
};
constexpr ValueSection ofServices[] = {sales, resources, wages, costs};
constexpr ValueSection ofOtherActivity[] = {{u"Реализация", Among::Sold, 2, Any, {sum}}, resources, wages, costs};

} // namespace FedValues

// Norms give the quantity that was used of a material, and the sum of any other cost.
bool comesFromNorms(const TVyrItem &row, int code)
{
    const bool isOwnCost = row.GetGroupNo() == RowGroup::DirectCosts && !row.IsStandard() && row.branches().empty();
    return isOwnCost && row.goesByNorms()
        && code == (row.HasEcoFlag(EcoFlag::Material) ? EcoCode::Quantity : EcoCode::Sum);
}

void readValueLine(EcoImport &into, const ValueSection &section, const FedLine &line, int period)
{
    if (!line.hasFields(section.leastFields, section.mostFields) || !line.hasCode())
        return;
    TVyrItem *row = into.codes.find(section.rows, line.text(0));
    if (!row)
        return line.logUnknown(line.text(0));
    for (const FieldValue &value : section.values) {
        if (value.field == 0 || !line.given(value.field) || (value.mustBeLast && line.FieldCount() > value.field + 1))
            continue;
        const Fixed amount = line.amount(value.field, value.isMoney ? into.project.GetScaleValue() : 1);
        if (!comesFromNorms(*row, value.code))
            row->SetData(period, value.code, amount);
        else if (amount != Fixed() && !into.normedPeriods.contains({row, period}))
            line.log(QStringLiteral("Не заданы нормативы для статьи с кодом <%1>").arg(line.text(0)));
    }
}

// The sections about a kind of rows that the file does not list are not read, but for the costs.
void importValues(EcoImport &into, std::span<const ValueSection> sections)
{
    for (const FedBlock &block : into.file.blocks) {
        for (const ValueSection &section : sections) {
            const bool hasRows = section.rows == Among::Costs || into.codes.hasAny(section.rows);
            if (!hasRows || (section.moment == ValueSection::AtFirstStart && block.period > 1))
                continue;
            const int period = section.moment == ValueSection::During ? block.period : block.period - 1;
            into.file.forLines(
                block, section.name, [&](const FedLine &line) { readValueLine(into, section, line, period); });
        }
    }
}

// New rows have neither values nor units yet, so joining their parents needs none of the follow-ups of an edit.
void importRows(EcoImport &into, std::initializer_list<void (*)(EcoImport &)> lists)
{
    into.project.SetInUse(true);
    const auto restore = qScopeGuard([&into] { into.project.SetInUse(false); });
    for (const auto &importList : lists)
        importList(into);
}

void ImportIndustryData(EcoImport &into)
{
    importRows(
        into, {ImportProducts, ImportPersonnel, ImportMaterialResources, ImportDirectCosts, ImportIndirectCosts});
    ImportResourceNorms(into);
    ImportWageNorms(into);
    reserveBlankNorms(into);
    importValues(into, FedValues::ofIndustry);
}

void ImportTradeData(EcoImport &into)
{
    if (into.file.version < FedVersion::Activities)
        return;
    importRows(into, {ImportProducts, ImportPersonnel, ImportIndirectCosts});
    importValues(into, FedValues::ofTrade);
}

void ImportServicesData(EcoImport &into)
{
    importRows(into, {ImportProducts, ImportPersonnel, ImportDirectCosts, ImportIndirectCosts});
    ImportWageNorms(into);
    reserveBlankNorms(into);
    importValues(into, FedValues::ofServices);
}

void ImportOtherActivityData(EcoImport &into)
{
    importRows(into, {ImportProducts, ImportPersonnel, ImportDirectCosts, ImportIndirectCosts});
    importValues(into, FedValues::ofOtherActivity);
}

// The code of a line is the ident of a standard fund.
void readProfitUse(const TProject &project, const FedLine &line, int period)
{
    if (!line.hasFields(2, 2) || !line.hasCode())
        return;
    constexpr RowKey total = FactProfitUseRow::Total;
    const int ident = line.integer(0).value_or(0);
    const bool isFund = ident > total.ident && ident < FirstUserRowIdent;
    if (TVyrItem *fund = isFund ? project.findRow({total.family, total.group, ident}) : nullptr)
        fund->SetData(period, EcoCode::Sum, line.amount(1, project.GetScaleValue()));
    else
        line.log(u"Неизвестный тип статьи");
}

void ImportProfitUse(const TProject &project, TFEDFile &file)
{
    if (file.version < FedVersion::Activities)
        return;
    for (const FedBlock &block : file.blocks)
        file.forLines(
            block, u"Использование прибыли", [&](const FedLine &line) { readProfitUse(project, line, block.period); });
}

} // namespace

void ImportActivityData(TProject &project, TFEDFile &file)
{
    // A file has the opening stocks only.
    project.setOption(Option::CalculatedMaterialStocks, true);
    project.setOption(Option::CalculatedProductStocks, true);
    EcoImport into{project, file};
    switch (project.entType) {
    case Activity::Trade: ImportTradeData(into); break;
    case Activity::Services: ImportServicesData(into); break;
    case Activity::Other: ImportOtherActivityData(into); break;
    default: ImportIndustryData(into); break;
    }
    ImportProfitUse(project, file);
}
