#include "PlanProductItem.h"

#include "model/economy/RowEdits.h"
#include "model/economy/expenses/ExpensesItem.h"
#include "model/names/CostRows.h"
#include "model/problems/ProblemTable.h"
#include "model/variant/Project.h"

#include <unordered_map>
#include <unordered_set>

// A product inside the enterprise's own production: as a material, as a semi-product, in progress.

namespace {

constexpr StdRow ownMaterialsRow{.className = "TSumOwnMaterialItem",
    .id = CostRow::OwnMaterials,
    .parent = CostRow::Materials,
    .flags = {EcoFlag::Group, EcoFlag::Computed, EcoFlag::MadeByProgram, EcoFlag::Permanent, EcoFlag::Material,
        EcoFlag::CommonUnit},
    .entry = Entry::Unit,
    .name = u"Материальные ресурсы собственного производства"};

constexpr EcoSet ownMaterialFlags = {EcoFlag::Leaf, EcoFlag::MadeByProgram, EcoFlag::Permanent, EcoFlag::OwnEntry,
    EcoFlag::Material, EcoFlag::OwnProduced, EcoFlag::CommonUnit};

// It stands second among the materials.
TVyrItem &ensureOwnMaterials(const TVyrItem &product)
{
    TVyrItem &materials = requireRow(product, CostRow::Materials);
    TVyrItem &group = *materials.GetFamily()->ensureRow(ownMaterialsRow);
    if (!group.parent()) {
        group.SetParent(&materials);
        const int last = int(materials.branches().size()) - 1;
        materials.moveBranch(last, std::min(last, 1));
    }
    return group;
}

NormList *normsOf(TVyrItem *material)
{
    auto *row = dynamic_cast<TExpensesItem *>(material);
    return row ? row->MasterList() : nullptr;
}

TPlanProductItem &semiProductOf(const Norm &norm) { return static_cast<TPlanProductItem &>(norm.resource()); }

bool reaches(const TPlanProductItem &product, const TPlanProductItem &part, std::unordered_set<const TVyrItem *> &seen)
{
    return std::ranges::any_of(product.semiProductNorms(), [&](const Norm *norm) {
        const TPlanProductItem &semi = semiProductOf(*norm);
        return &semi == &part || (seen.insert(&semi).second && reaches(semi, part, seen));
    });
}

class OrderOfMaking {
public:
    void visit(TPlanProductItem &product)
    {
        if (!m_isPlaced.try_emplace(&product, false).second)
            return;
        for (Norm *norm : std::vector(product.semiProductNorms().begin(), product.semiProductNorms().end())) {
            TPlanProductItem &semi = semiProductOf(*norm);
            visit(semi);
            if (m_isPlaced[&semi])
                continue;
            product.GetFamily()->AddWarning(0, Problem::SemiProductsInCircle, semi.GetName(), product.GetName());
            norm->list().remove(*norm);
        }
        m_isPlaced[&product] = true;
        products.push_back(&product);
    }

    std::vector<TPlanProductItem *> products;

private:
    std::unordered_map<const TVyrItem *, bool> m_isPlaced; // false: its semi-products are being visited
};

} // namespace

ProductUse OptionBitsToKind(EcoSet flags)
{
    return flags.has(EcoFlag::UsedAsMaterial) ? ProductUse::Material
        : flags.has(EcoFlag::SemiProduct)     ? ProductUse::SemiProduct
                                              : ProductUse::None;
}

std::vector<TPlanProductItem *> productsInOrderOfMaking(const TVyrItem &total)
{
    OrderOfMaking order;
    for (TPlanProductItem *product : productsBelow(total))
        order.visit(*product);
    return std::move(order.products);
}

bool TPlanProductItem::contains(const TPlanProductItem &semiProduct) const
{
    std::unordered_set<const TVyrItem *> seen;
    return reaches(*this, semiProduct, seen);
}

bool TPlanProductItem::canUse(const NormList &resource) const
{
    const auto *semi =
        resource.isOfSemiProduct() ? static_cast<const TPlanProductItem *>(&resource.resource()) : nullptr;
    return !semi || (semi != this && !semi->contains(*this));
}

TVyrItem *TPlanProductItem::ownMaterial() const
{
    const TVyrItem *group = m_use == ProductUse::Material ? variant()->findRow(CostRow::OwnMaterials) : nullptr;
    if (!group)
        return nullptr;
    const auto found =
        std::ranges::find(group->branches(), GetIdentNo(), [](const TVyrItem *row) { return row->importKey().ident; });
    return found == group->branches().end() ? nullptr : *found;
}

NormList *TPlanProductItem::consumers() { return IsSemiProduct() ? &m_consumers : normsOf(ownMaterial()); }

void TPlanProductItem::ApplySemiLinkChanges(std::span<const NormChoice> changes)
{
    if (NormList *norms = consumers())
        applyNormChoices(*norms, changes);
}

void TPlanProductItem::SetNormMethod(Entry method)
{
    if (IsSemiProduct() && isByNorms(method))
        m_consumers.convertTo(method);
}

void TPlanProductItem::SetProductKind(ProductUse use)
{
    if (isGroup())
        return;
    changeUse(use);
    updateVariantOptions();
}

void TPlanProductItem::moveOpeningStock(int fromCode, int toCode)
{
    TVyrItem::SetData(0, toCode, TVyrItem::GetData(0, fromCode));
    TVyrItem::SetData(0, fromCode, {});
}

// Between the two uses the norms of the consumers stay, and so does the quantity that goes into production.
void TPlanProductItem::changeUse(ProductUse use)
{
    TVyrItem *const oldMaterial = ownMaterial();
    const ProductUse before = std::exchange(m_use, use);
    SetEcoFlags({EcoFlag::UsedAsMaterial}, use == ProductUse::Material);
    SetEcoFlags({EcoFlag::SemiProduct}, use == ProductUse::SemiProduct);
    if (use == before && (use != ProductUse::Material || oldMaterial))
        return;

    if (use == ProductUse::Material) {
        TVyrItem &group = ensureOwnMaterials(*this);
        const Entry entry = before == ProductUse::SemiProduct ? GetNormMethod() : group.GetInTotal();
        TVyrItem &material = insertRow(group, QStringLiteral("TOwnMaterialItem"),
            {.name = GetName(), .flags = ownMaterialFlags, .source = id().in(Family::Revenue), .entry = entry});
        if (before == ProductUse::SemiProduct)
            m_consumers.moveTo(*normsOf(&material));
    } else if (use == ProductUse::SemiProduct) {
        NormList *const norms = normsOf(oldMaterial);
        m_consumers.follow(norms && isByNorms(norms->entry()) ? norms->entry() : Entry::Unit, false);
        if (norms)
            takeConsumers(*norms);
        moveOpeningStock(ProductCode::StockValue, ProductCode::SemiCost);
    }
    if (oldMaterial)
        oldMaterial->GetFamily()->Remove(*oldMaterial);
    if (before == ProductUse::Material)
        storeZeros({1, lastPeriod()}, columnOf(ProductCode::ToMaterials)->column);
    if (before == ProductUse::SemiProduct)
        ceaseToBeSemiProduct();
    variant()->familyReshaped(Family::Costs);
}

// A material lists all products, and may go into itself. A semi-product keeps those that really can and do use it.
void TPlanProductItem::takeConsumers(NormList &ofMaterial)
{
    std::vector<const Norm *> dropped;
    for (const auto &norm : ofMaterial) {
        if (norm->isBlank() || !static_cast<const TPlanProductItem &>(norm->product()).canUse(m_consumers))
            dropped.push_back(norm.get());
    }
    for (const Norm *norm : dropped)
        ofMaterial.remove(*norm);
    ofMaterial.moveTo(m_consumers);
}

void TPlanProductItem::ceaseToBeSemiProduct()
{
    m_consumers.clear();
    moveOpeningStock(ProductCode::SemiCost, ProductCode::StockValue);
    for (int period : PeriodRange{0, lastPeriod()}) {
        if (m_use == ProductUse::Material)
            TVyrItem::SetData(period, ProductCode::ToMaterials, GetData(period, ProductCode::UsedAsSemi));
        for (int code : {ProductCode::UsedAsSemi, ProductCode::SemiInOutput, ProductCode::SemiInProgress})
            TVyrItem::SetData(period, code, {});
    }
}

// The heir goes on where this row stops. One that was given a use or work in progress of its own keeps that: its Init
// converts what it gets here.
void TPlanProductItem::handOverUse(TPlanProductItem &heir)
{
    const auto bequeath = [&](EcoSet choice, EcoSet details) {
        const EcoSet all = choice.with(details), lacking = all.without(GetEcoFlags());
        if (!heir.HasAnyEcoFlag(choice))
            heir.AssignEcoFlags(heir.GetEcoFlags().with(all).without(lacking));
    };
    bequeath({EcoFlag::UsedAsMaterial, EcoFlag::SemiProduct}, {EcoFlag::EntersWorkInProgress});
    bequeath({EcoFlag::WorkInProgress}, {EcoFlag::WorkInProgressByPercent});
    if (heir.m_valuation == Valuation::None || &heir == parent())
        heir.m_valuation = m_valuation;

    if (TVyrItem *material = ownMaterial()) {
        material->CreateParam({.name = material->GetName() == GetName() ? heir.GetName() : material->GetName(),
            .source = heir.id().in(Family::Revenue)});
    }
    heir.m_consumers.follow(GetNormMethod(), false);
    m_consumers.moveTo(heir.m_consumers);
    heir.m_use = std::exchange(m_use, ProductUse::None);
}

// Work in progress

bool TPlanProductItem::keepsInProgress(const Norm &norm) const
{
    return HasWIP()
        && (m_valuation != Valuation::Materials || norm.list().isOfSemiProduct()
            || norm.resource().HasEcoFlag(EcoFlag::Material));
}

void TPlanProductItem::SetHasWIP(bool planned)
{
    const EcoSet flags = GetEcoFlags(), flag{EcoFlag::WorkInProgress};
    CreateParam({.flags = planned ? flags.with(flag) : flags.without(flag)});
}

// Where the consumption is entered, it starts as what the norms ask for. What was entered instead waits while no work
// in progress is planned.
void TPlanProductItem::AssignEcoFlags(EcoSet flags)
{
    const bool hadWip = HasWIP();
    TProductItem::AssignEcoFlags(flags);
    if (!isLiving() || HasWIP() == hadWip)
        return;
    for (const auto listed : {norms(), semiProductNorms()}) {
        for (Norm *norm : listed) {
            const bool isEntered = !hasWipByPercent() || norm->resource().HasEcoFlag(EcoFlag::EntersWorkInProgress);
            if (hadWip) {
                norm->setResult(Norm::Result::None);
                norm->forgetConsumptionByNorm();
            } else if (isEntered && norm->consumed.isEmpty()) {
                norm->consumeByNorm();
            }
        }
    }
}

bool TPlanProductItem::carriesMaterialsAlone() const
{
    return m_valuation == Valuation::Materials && OptionBitsToKind(GetEcoFlags()) == ProductUse::SemiProduct;
}

void TPlanProductItem::dropNormsBesideMaterials()
{
    for (Norm *norm : norms()) {
        if (!norm->resource().HasEcoFlag(EcoFlag::Material))
            norm->ClearValues();
    }
}

// The variant's options

bool needsProductOption(const TVyrItem &total, char option)
{
    const EcoSet flags = option == Option::WorkInProgress ? EcoSet{EcoFlag::WorkInProgress}
        : option == Option::SemiProducts                  ? EcoSet{EcoFlag::SemiProduct}
        : option == Option::OwnMaterials                  ? EcoSet{EcoFlag::UsedAsMaterial, EcoFlag::SemiProduct}
                                                          : EcoSet();
    return std::ranges::any_of(
        productsBelow(total), [flags](const TVyrItem *row) { return row->HasAnyEcoFlag(flags); });
}

void followProductOptions(const TVyrItem &total)
{
    if (auto *project = dynamic_cast<TProject *>(total.variant())) {
        project->SetOptionZ(needsProductOption(total, Option::WorkInProgress));
        project->SetOptionF(needsProductOption(total, Option::OwnMaterials));
        project->SetOptionH(needsProductOption(total, Option::SemiProducts));
    }
}

void TPlanProductItem::updateVariantOptions() const
{
    if (const TVyrItem *total = GetFamily()->FindItem(RevenueRow::Total))
        followProductOptions(*total);
    variant()->familyReshaped(Family::Revenue);
}
