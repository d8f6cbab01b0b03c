#include "EcoImport.h"

#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/NormList.h"
#include "model/names/Groups.h"

namespace {

// Its lines hold the code of a product, that of a cost, and the norm for one unit.
struct NormSection {
    QStringView name, noProduct, noCost, unknownCost;
    Among costs;
    long double scale;
};

constexpr int ValuesOfBlankNorm = 32, SeriesOfNorm = 3;

// Groups and standard rows have no norms.
NormList *normsOfImported(TVyrItem *cost)
{
    auto *expense = dynamic_cast<TExpensesItem *>(cost);
    return expense && !expense->IsStandard() && expense->branches().empty() ? expense->MasterList() : nullptr;
}

void switchGroupToNorms(TVyrItem &cost)
{
    TVyrItem *group = &cost;
    while (!group->IsStandard())
        group = group->parent();
    group->SetInTotal(Entry::Unit);
}

void readNorm(EcoImport &into, const NormSection &section, const FedLine &line, int period)
{
    enum { ProductField, CostField, NormField };
    if (!line.hasFields(2, FedLine::AnyNumber) || !line.require(ProductField, section.noProduct)
        || !line.require(CostField, section.noCost))
        return;
    TVyrItem *product = into.codes.find(Among::Sold, line.text(ProductField));
    if (!product || !product->branches().empty())
        return line.logUnknown(line.text(ProductField));
    NormList *norms = normsOfImported(into.codes.find(section.costs, line.text(CostField)));
    if (!norms)
        return line.log(section.unknownCost.arg(line.text(CostField)));

    switchGroupToNorms(norms->resource());
    if (!norms->find(*product))
        into.reserveValues(ValuesOfBlankNorm + SeriesOfNorm * (product->lastPeriod() + 1));
    Norm &norm = norms->ensure(*product);
    const Fixed value = line.amount(NormField, section.scale);
    if (line.given(NormField))
        norm.SetValue(period, NormValue::Entered, double(value.toReal()));
    if (value != Fixed())
        into.normedPeriods.emplace(&norms->resource(), period);
}

void readNorms(EcoImport &into, const NormSection &section)
{
    for (const FedBlock &block : into.file.blocks)
        into.file.forLines(
            block, section.name, [&](const FedLine &line) { readNorm(into, section, line, block.period); });
}

} // namespace

// They are never in the money unit of the file, not even those of costs that have no quantity.
void ImportResourceNorms(EcoImport &into)
{
    readNorms(into,
        {.name = u"Нормативы",
            .noProduct = u"Не задан код продукции",
            .noCost = u"Не задан код статьи переменных затрат",
            .unknownCost = u"Не найдена статья с кодом <%1>",
            .costs = Among::DirectCosts,
            .scale = 1});
}

void ImportWageNorms(EcoImport &into)
{
    readNorms(into,
        {.name = u"ФЗП_Нормативы",
            .noProduct = into.project.makesProducts() ? QStringView(u"Не задан код продукции")
                                                      : QStringView(u"Не задан код услуги"),
            .noCost = u"Не задан код группы работников",
            .unknownCost = u"Не найдена группа рабочих с кодом <%1>",
            .costs = Among::DirectStaff,
            .scale = into.project.GetScaleValue()});
}

void reserveBlankNorms(EcoImport &into)
{
    const qint64 products = into.project.family(Family::FactRevenue)->Count();
    for (TVyrItem *cost : into.project.family(Family::FactCosts)->rows()) {
        if (const NormList *norms = normsOfImported(cost); norms && norms->empty() && cost->goesByNorms())
            into.reserveValues(products * ValuesOfBlankNorm);
    }
}
