#include "FactCostFamilies.h"

#include "FactGainFamily.h"
#include "FactJoin.h"
#include "FactProductItems.h"
#include "OldFactFiles.h"

#include "base/Shell.h"
#include "base/periods/PeriodCaption.h"
#include "model/economy/ChildSums.h"
#include "model/economy/PeriodText.h"
#include "model/economy/expenses/SharedCosts.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/names/StatementRows.h"
#include "model/problems/ProblemTable.h"
#include "model/statements/FinLocalItems.h"
#include "model/statements/Statements.h"
#include "model/variant/TemplateRow.h"

#include <QStringList>

namespace {

bool comparesWithReport(const VariantContext &variant) { return !variant.makesProducts(); }

constexpr EcoSet worked = {EcoFlag::Computed, EcoFlag::Permanent};

constexpr StdRow costChecks[] = {
    {.className = "TFactImportItem",
        .id = CostRow::ByReport,
        .flags = worked,
        .source = PeriodReportRow::FullCost,
        .name = u"Полная себестоимость по отчету",
        .listed = false},
    {.className = "TFactDifferenceItem",
        .id = CostRow::Difference,
        .flags = worked,
        .source = CostRow::Total.in(0),
        .name = u"Разница",
        .listed = false,
        .wanted = comparesWithReport},
    {.className = "TOneDataEcoItem",
        .id = CostRow::ProfitChange,
        .flags = {EcoFlag::Total, EcoFlag::SumOnly},
        .name = u"Абсолютное изменение прибыли от основной деятельности",
        .listed = false},
};

constexpr StdRow coefficientRow = {.className = "TFactCostToCostItem",
    .id = CostRow::Coefficient,
    .flags = worked,
    .name = u"Коэффициент пересчета",
    .listed = false};

constexpr StdRow allWages = {.className = "TFactExpensesItem",
    .id = CostRow::Wages,
    .flags = {EcoFlag::Section, EcoFlag::Staff, EcoFlag::AtEndOfInterval, EcoFlag::CommonUnit},
    .name = u"Затраты на оплату труда"};

constexpr StdRow allContributions(const char *className)
{
    return {.className = className,
        .id = CostRow::Contributions,
        .flags = {EcoFlag::Section, EcoFlag::SumOnly, EcoFlag::Tax},
        .name = u"Начисления на ФОТ"};
}

// Rows within the groups of materials and of direct wages are the enterprise's own, whatever their numbers.
JoinAs joinOfCost(const TVyrItem &row)
{
    if (!isCostRow(row) || row.HasAnyEcoFlag({EcoFlag::Total, EcoFlag::Section, EcoFlag::Group})
        || (row.IsStandard() && hasRowsBelow(row)))
        return JoinAs::Nothing;
    const ItemId above = row.parentId();
    const bool isOwn =
        (above >= CostRow::RawMaterials.id() && above <= CostRow::DirectWages.id()) || above == CostRow::Materials.id();
    return row.IsStandard() && !isOwn ? JoinAs::SameRow : JoinAs::MappedRow;
}

void collectStocked(const TVyrItem &row, int period, QStringList &names)
{
    if (hasRowsBelow(row))
        forRowsBelow(row, [&](const TVyrItem &product) { collectStocked(product, period, names); });
    else if (row.GetData(period, ProductCode::ClosingStock) > Fixed())
        names << u'"' + row.GetName() + u'"';
}

// What goes by norms follows the products through their stock.
void chargeNormsToSales(TVyrItem &row, PeriodRange periods)
{
    if (auto *expense = dynamic_cast<TExpensesItem *>(&row))
        expense->CalcNormsValue(periods);
    else
        forRowsBelow(row, [periods](TVyrItem &part) { chargeNormsToSales(part, periods); });
}

} // namespace

void TFactExpensesFamily::optionChanges(char letter, bool on)
{
    if (letter != Option::PropertyTaxInCosts && letter != Option::LandTaxInCosts)
        return;
    if (TVyrItem *tax = FindItem(letter == Option::PropertyTaxInCosts ? CostRow::PropertyTax : CostRow::LandTax)) {
        tax->SetDeleted(!on);
        variant()->familyReshaped(GetFamilyNo());
    }
}

void TFactExpensesFamily::Parse()
{
    ensureRows(costChecks);
    InitRootItem();
    setAddends(
        *FindItem(CostRow::ProfitChange), {&requireRow(*this, TotalRow::Revenue), &requireRow(*this, CostRow::Total)});
    TEcoFamily::Parse();
}

void TFactExpensesFamily::InitRootItem()
{
    const auto findOrMake = [this](const StdRow &row) -> TVyrItem & {
        TVyrItem &total = FindItem(row.id) ? *FindItem(row.id) : *ensureRow(row);
        total.setParentId({}); // under one of its addends it would count itself
        return total;
    };
    completeOldCosts(*this);
    for (RowKey tax : {CostRow::PropertyTax, CostRow::LandTax}) {
        if (!FindItem(tax))
            ensureTemplateRow(*this, tax).SetDeleted(true); // until the option shows it
    }
    TVyrItem &directWages = requireRow(*this, CostRow::DirectWages);
    variant()->SetInTotal(int(directWages.GetInTotal()));
    setAddends(findOrMake(allWages), {&directWages, &requireRow(*this, CostRow::OverheadWages)});
    setAddends(findOrMake(allContributions(variant()->makesProducts() ? "TEcoItem" : "TFactOneDataCostItem")),
        {FindItem(CostRow::DirectContributions), FindItem(CostRow::OverheadContributions)});
}

void TFactExpensesFamily::Evaluate(int from, int to)
{
    const auto evaluate = [&](ItemId id) {
        if (TVyrItem *row = FindItem(id); row && !row->parent()) // in trade the wages stand in the tree
            row->evaluate({from, to});
    };
    for (ItemId id : {CostRow::ByReport, CostRow::Total, CostRow::Wages, CostRow::Contributions, CostRow::Difference})
        evaluate(id);
    if (!variant()->isInputOnly())
        costProducts({std::max(from, 1), to});
    evaluate(CostRow::ProfitChange);
}

void TFactExpensesFamily::costProducts(PeriodRange periods)
{
    if (auto *services = dynamic_cast<TGainItem *>(variant()->GainTotalItem()))
        services->CalcCostOneRealize(periods);
    checkCostSharing(*this);
}

void TFactExpensesFamily::LoadTailFromStream(TagReader &reader)
{
    TEcoFamily::LoadTailFromStream(reader);
    convertOldCosts(*this);
}

bool TFactExpensesFamily::CanJoinInto(const TFamily &target, IShell &shell, JoinCheck check) const
{
    for (ItemId id : {CostRow::DirectWages, CostRow::OtherVariable}) {
        const auto *group = dynamic_cast<const TCustomEcoItem *>(FindItem(id));
        const auto *same = dynamic_cast<const TCustomEcoItem *>(target.FindItem(id));
        if (!group || !same || group->IsDeleted() || !hasRowsBelow(*group) || group->CanJoinInto(*same, check))
            continue;
        shell.ShowWarning(QStringLiteral("Невозможно перенести данные в выбранный вариант из-за несоответствия "
                                         "способов занесения затрат для статей группы \"%1\".")
                .arg(group->GetName()));
        return false;
    }
    return true;
}

void TFactExpensesFamily::JoinTo(TFamily &target, const JoinRecord &what) const
{
    const std::vector<TTwoItemStruct> joined = joinRows(*this, target, what, joinOfCost);
    if (const auto *revenue = dynamic_cast<const TFactGainFamily *>(variant()->family(Family::FactRevenue)))
        joinNorms(*this, target, what.dates, joined, revenue->lastJoined());
}

void TFactEcoFamily::LoadTailFromStream(TagReader &reader)
{
    TFactExpensesFamily::LoadTailFromStream(reader);
    convertOldProductionCosts(*this);
}

void TFactEcoFamily::InitRootItem()
{
    completeOldProductionCosts(*this);
    TFactExpensesFamily::InitRootItem();
    requireRow(*this, CostRow::Direct);
    m_coefficient = static_cast<TFactCostToCostItem *>(ensureRow(coefficientRow));
    m_products = dynamic_cast<TFactGainItem *>(variant()->GainTotalItem());
    if (!m_products)
        throw EReadError();
}

double TFactEcoFamily::costCoefficient(int period) const
{
    return m_coefficient ? m_coefficient->GetPeriodValue(period) : 1;
}

void TFactEcoFamily::costProducts(PeriodRange periods)
{
    m_products->CalcCostProduct(periods);
    chargeNormsToSales(requireRow(*this, CostRow::Direct), periods);
    m_coefficient->evaluate(periods);
    m_products->CalcCostOneRealize(periods);
}

void TFactEcoFamily::Evaluate(int from, int to)
{
    TFactExpensesFamily::Evaluate(from, to);
    const PeriodRange periods{std::max(from, 1), to};
    // The stocks at the end of a period are a problem of the next one.
    const auto isStale = [&](const TErrorItem &problem, int shift) {
        return problem.GroupNo == 0 && problem.DateIndex >= periods.from + shift;
    };
    errors.DeleteIf([&](const TErrorItem &error) { return isStale(error, 0); });
    warnings.DeleteIf([&](const TErrorItem &warning) { return isStale(warning, 1); });
    const auto holdsEntries = [this](int statement, int period) { // a damaged file may lack it
        const TFamily *family = variant()->family(statement);
        return family && hasEntries(*family, period);
    };
    for (int period : periods) {
        if (variant()->periods().GetDate(period) < QDate(1996, 7, 1)) // the forms of before tell too little
            continue;
        if (costCoefficient(period) < 0 && holdsEntries(Family::Report, period))
            AddError(period, Problem::CostCoefficientNegative, PeriodText(*this, period));
        if (period < to && holdsEntries(Family::Balance, period)) {
            checkFinishedGoods(period);
            checkMaterials(period);
        }
    }
    checkCostSharing(*this);
}

// Where the chosen view has one line for all stocks, that is what the user knows: the program itself counts what is
// entered there as raw materials.
Fixed TFactEcoFamily::stockInBalance(RowKey line, int period) const
{
    const bool isListed = dynamic_cast<const TFinLocalInpItem &>(requireRow(*this, line)).isListed(period);
    return requireRow(*this, isListed ? line : StockLine::All).GetData(period, EcoCode::Sum);
}

void TFactEcoFamily::checkFinishedGoods(int period)
{
    const RowKey line = StockLine::on(variant()->periods().GetDate(period), StockLine::FinishedGoods);
    if (stockInBalance(line, period) != Fixed())
        return;
    QStringList names;
    forRowsBelow(*m_products, [&](const TVyrItem &product) { collectStocked(product, period, names); });
    if (!names.isEmpty())
        AddWarning(period + 1, Problem::ReportedProductsNotInBalance,
            PeriodText(*this, period + 1, MonthCase::Genitive), names.join(QStringLiteral(", ")));
}

// A stock that has not changed is not warned of again.
void TFactEcoFamily::checkMaterials(int period)
{
    constexpr Fixed Rounding = Fixed::fromRaw(10);
    const long double scale = variant()->GetScaleValue();
    const auto stockAt = [&](int end) {
        return FindItem(CostRow::Materials)->GetData(end, Material::ClosingSum).inUnits(scale);
    };
    const Fixed stock = stockAt(period), balance = stockInBalance(StockLine::Materials, period).inUnits(scale);
    if (stock - balance <= Rounding || stock == stockAt(period - 1))
        return;
    const QString unit = variant()->GetMoneyUnitCaption().toLower();
    AddWarning(period + 1, Problem::ReportedMaterialsAboveBalance, DateToText(variant()->periods().GetDate(period)),
        stock, unit, balance, unit, stock - balance, unit);
}

void TFactTradeFamily::LoadTailFromStream(TagReader &reader)
{
    TFactExpensesFamily::LoadTailFromStream(reader);
    convertOldTradeCosts(*this);
}

void TFactTradeFamily::InitRootItem()
{
    for (RowKey key : {CostRow::TradeCosts, CostRow::Wages, CostRow::OverheadContributions})
        requireRow(*this, key);
    setAddends(ensureTemplateRow(*this, CostRow::Total, {.order = 0}), {&requireRow(*this, GoodsRow::PurchaseCost)});
}
