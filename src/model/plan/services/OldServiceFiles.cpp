#include "OldServiceFiles.h"

#include "ServiceMaterialItems.h"

#include "model/economy/resources/MaterialCodes.h"
#include "model/families/Family.h"
#include "model/families/RemakeRow.h"
#include "model/names/CostRows.h"

namespace {

constexpr int ServiceVatAdded = 11, ServiceStocksAdded = 31; // format versions

// Reads a material of an old file; it is made anew right afterwards. What was used was also what was bought.
class TOldServiceMatExpenseItem final : public TOneDataEcoItem {
public:
    static constexpr const char *ClassName = "TOldServiceMatExpenseItem";
    using TOneDataEcoItem::TOneDataEcoItem;

    std::optional<Fixed> vatRate; // none: the general one holds

    void LoadHeadFromStream(TagReader &reader) override
    {
        TOneDataEcoItem::LoadHeadFromStream(reader);
        if (!isFromBefore(ServiceVatAdded))
            vatRate = Fixed::fromReal(reader.ReadFloat()).value_or(Fixed());
    }
};

constexpr auto oldMaterialColumns = withColumns(oneValueColumns, {sumColumn(Material::BoughtSum, EcoColumn::Sum)});
constexpr RowClass oldServiceClasses[] = {
    {TOldServiceMatExpenseItem::ClassName, makeRow<TOldServiceMatExpenseItem>, oldMaterialColumns}};

EcoSet asMaterial(const TVyrItem &row) { return row.GetEcoFlags().with({EcoFlag::Material}); }

} // namespace

void registerOldServiceRows() { registerRows(oldServiceClasses); }

QString classOfOldServiceCost(const TFamily &costs, const QString &stored)
{
    const bool isOld =
        costs.isFromBefore(ServiceStocksAdded) && stored == QLatin1StringView(TServiceMatExpenseItem::ClassName);
    return isOld ? QString::fromLatin1(TOldServiceMatExpenseItem::ClassName) : stored;
}

void convertOldPlanOfServices(TFamily &costs)
{
    TVyrItem *const formerTotal = costs.TFamily::FindItem(CostRow::RawMaterials);
    if (formerTotal && !costs.FindItem(CostRow::Materials))
        renumberRow(*formerTotal, CostRow::Materials);

    for (TVyrItem *row : costs.rows()) {
        if (const auto *old = dynamic_cast<TOldServiceMatExpenseItem *>(row))
            changeClass(*row, TServiceMatExpenseItem::ClassName, {.flags = asMaterial(*old), .vatRate = old->vatRate});
    }

    TVyrItem *const total = costs.FindItem(CostRow::Materials);
    if (total && costs.isFromBefore(ServiceStocksAdded) && costs.variant()->GetEntType() == Activity::Services)
        changeClass(
            *total, TServiceMatExpenseItem::TotalClassName, {.flags = asMaterial(*total), .entry = Entry::Whole});
}
