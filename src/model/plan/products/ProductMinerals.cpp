#include "PlanProductItem.h"

#include "model/economy/RowEdits.h"
#include "model/families/Family.h"
#include "model/names/CostRows.h"
#include "model/plan/taxes/MineralTaxItems.h"

// An extracted mineral has a row for its tax among the costs, and unless it is oil one for its delivery. Both have the
// product's ident.

using namespace Qt::StringLiterals;

namespace {

constexpr std::uint32_t mineralKinds = ProductOption::Oil | ProductOption::Mineral;

QString deliveryName(const QString &product)
{
    return u"Расходы по доставке полезного ископаемого \"%1\""_s.arg(product);
}

ItemId taxIdOf(const TVyrItem &product) { return ItemId::of(RowGroup::Revenue, product.GetIdentNo()); }
ItemId deliveryIdOf(const TVyrItem &product) { return ItemId::of(RowGroup::Costs, product.GetIdentNo()); }

TVyrItem *costRowOf(const TVyrItem &product, ItemId id) { return product.variant()->findRow(id.in(Family::Costs)); }

ItemParams taxParamsOf(const TVyrItem &product)
{
    return {.id = taxIdOf(product), .name = product.GetName(), .source = product.id().in(Family::Revenue)};
}

TVyrItem &addTaxRow(const TVyrItem &product, const QString &className, EcoSet flags)
{
    ItemParams params = taxParamsOf(product);
    params.flags = flags.with({EcoFlag::Tax, EcoFlag::HasGrowthFactor});
    return insertRow(requireRow(product, CostRow::MineralTax), className, params);
}

void addOilRows(const TVyrItem &product)
{
    TVyrItem &tax = addTaxRow(product, u"TOilTaxItem"_s, {EcoFlag::Computed});
    static_cast<TOilTaxItem &>(tax).addSection(u"Участок 1"_s);
}

void addDeliveryRow(const TVyrItem &product)
{
    TVyrItem &group = requireRow(product, CostRow::Delivery);
    group.SetDeleted(false);
    insertRow(group, u"TCommercialItem"_s,
        {.id = deliveryIdOf(product),
            .name = deliveryName(product.GetName()),
            .flags = EcoSet{EcoFlag::Permanent, EcoFlag::SumOnly, EcoFlag::Delivery}});
}

// The groups of these rows are shown only while they have any.
void removeMineralRow(TVyrItem *row)
{
    if (!row)
        return;
    TVyrItem *const group = row->parent();
    row->GetFamily()->Remove(*row);
    if (group && group->branches().empty())
        group->SetDeleted(true);
}

} // namespace

TVyrItem *TPlanProductItem::mineralTax() const { return costRowOf(*this, taxIdOf(*this)); }
TVyrItem *TPlanProductItem::deliveryCosts() const { return costRowOf(*this, deliveryIdOf(*this)); }

void TPlanProductItem::settleMineralRows()
{
    const bool isOil = m_options & ProductOption::Oil, isMineral = !isOil && (m_options & ProductOption::Mineral);
    const TVyrItem *const present = mineralTax();
    if (present && (dynamic_cast<const TOilTaxItem *>(present) ? !isOil : !isMineral))
        removeMineralRows();
    if (!(m_options & mineralKinds) || !variant()->findRow(CostRow::MineralTax)) // farms extract nothing
        return;

    if (isOil && !mineralTax())
        addOilRows(*this);
    if (isMineral) {
        const bool byQuantity = m_options & ProductOption::MineralTaxByQuantity;
        if (auto *tax = dynamic_cast<TMineralTaxItem *>(mineralTax()))
            tax->changeBase(byQuantity);
        else
            addTaxRow(*this, u"TMineralTaxItem"_s, {EcoFlag::QuantityFixed})
                .SetEcoFlags({EcoFlag::CommonUnit}, byQuantity);
        if (!deliveryCosts())
            addDeliveryRow(*this);
    }
    variant()->familyReshaped(Family::Costs);
}

void TPlanProductItem::removeMineralRows()
{
    if (!mineralTax() && !deliveryCosts())
        return;
    removeMineralRow(mineralTax());
    removeMineralRow(deliveryCosts());
    variant()->familyReshaped(Family::Costs);
}

void TPlanProductItem::nameMineralRows(const QString &productName) const
{
    if (TVyrItem *tax = mineralTax())
        tax->SetName(productName);
    if (TVyrItem *delivery = deliveryCosts())
        delivery->SetName(deliveryName(productName));
}

void TPlanProductItem::handOverMineralRows(const TPlanProductItem &heir)
{
    TVyrItem *const tax = mineralTax();
    if (!tax || (heir.m_options & mineralKinds) != (m_options & mineralKinds))
        return;
    if (TVyrItem *delivery = deliveryCosts())
        delivery->setId(deliveryIdOf(heir));
    tax->DeleteProblems({0, tax->lastPeriod()}); // they are filed under its number
    tax->CreateParam(taxParamsOf(heir));
    heir.nameMineralRows(heir.GetName());
}
