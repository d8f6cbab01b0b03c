#pragma once

#include "ProductCost.h"

#include "model/economy/resources/NormChoice.h"
#include "model/economy/resources/NormList.h"
#include "model/economy/revenue/ProductItems.h"
#include "model/partners/PartnerLinks.h"

// The bits of a planned product's options.
namespace ProductOption {

inline constexpr std::uint32_t Excise = 0x4, Oil = 0x40, Mineral = 0x80, Livestock = 0x100, Crops = 0x200,
                               MineralTaxByQuantity = 0x10000; // else by value

} // namespace ProductOption

// Where a product goes beside being sold.
enum class ProductUse { None, Material, SemiProduct };

ProductUse OptionBitsToKind(EcoSet flags); // the use that the flags of a product name

// A product of a plan, or a group of them. Its sales are those of its customers; its cost price comes from the
// family of costs.
//
// Its flags and options are set like those of any row, by CreateParam. The rows that they call for follow at once:
// the material that stands for it in the store, and the tax and the delivery of a mineral.
class TPlanProductItem final : public TProductItem, public PartnerOwner {
public:
    static constexpr const char *ClassName = "TPlanProductItem";
    static const RowClass Class;

    using TProductItem::TProductItem;

    bool isGroup() const { return !branches().empty(); }

    // Its use in production
    ProductUse GetProductKind() const { return m_use; }
    void SetProductKind(ProductUse use);
    bool IsSemiProduct() const { return m_use == ProductUse::SemiProduct; }
    TVyrItem *ownMaterial() const; // the row that stands for it among the materials
    NormList *consumers(); // the norms by which other products use it; none without such a use
    const NormList *consumers() const { return const_cast<TPlanProductItem *>(this)->consumers(); }
    void ApplySemiLinkChanges(std::span<const NormChoice> changes); // to those norms
    Entry GetNormMethod() const { return m_consumers.entry(); } // of a semi-product
    void SetNormMethod(Entry method);
    bool contains(const TPlanProductItem &semiProduct) const; // directly or through other semi-products

    // Its work in progress
    bool HasWIP() const { return HasEcoFlag(EcoFlag::WorkInProgress); }
    void SetHasWIP(bool planned);
    bool hasWipByPercent() const { return HasWIP() && HasEcoFlag(EcoFlag::WorkInProgressByPercent); }
    Valuation GetWIPMethod() const { return m_valuation; }
    bool keepsInProgress(const Norm &norm) const override;
    bool canUse(const NormList &resource) const override; // no semi-product that it is part of

    // Its taxes. Under the agricultural tax it has neither VAT nor excise, but keeps both for a farm that leaves it.
    std::uint32_t GetOptions() const override { return m_options; }
    void SetOptions(std::uint32_t options) override;
    bool GetExcisable() const { return (m_options & ProductOption::Excise) != 0 && paysVat(); }
    void SetExcisable(bool excisable);
    Fixed GetNDSRate() const override { return paysVat() ? std::max(m_vatRate, Fixed()) : Fixed(); }
    void SetNDSRate(Fixed percent) override;
    Fixed *ownVatRate() override { return &m_vatRate; }
    TVyrItem *mineralTax() const; // its row among the costs, of oil or another mineral
    TVyrItem *deliveryCosts() const; // of a mineral other than oil

    TPartnerLinksObject *GetPartnerLinks(int /*group*/ = 0) override { return &m_customers; }
    Fixed partnerVatRate() const override { return GetNDSRate(); }
    bool partnersBearExcise() const override { return GetExcisable(); }

    // Its values
    void evaluate(PeriodRange periods) override;
    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override;
    Kind GetValueKind(int code) const override;
    bool CanStoreValue(int period, int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;
    double GetRSValue(int period) const override;
    Fixed openingStockValue() const;

    // Its cost price
    std::span<const ProductValue> costValues() const { return m_costValues; } // by period; none before an evaluation
    std::span<ProductValue> renewCostValues(); // for an evaluation to fill
    void storeCostValues(); // in its columns
    const ProductCost &cost(int period) const; // the first request after an evaluation works them out for all products
    std::span<ProductCost> costsToFill();

    void SetName(const QString &name) override;
    void SetNewUnitValue(int unit, double factor) override;
    void AssignEcoFlags(EcoSet flags) override;
    void CreateParam(const ItemParams &params) override;
    void AskParam(ItemParams &params) const override;
    void CloneTo(TVyrItem &target) const override;
    void Init() override;
    void settleCostRows(); // makes and removes what its use and options call for; once the costs stand

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;
    void takeLeave() override;

protected:
    void stored(int, int) override { } // all that follows from an edit is evaluated
    void sumUp(PeriodRange periods) override;
    Fixed leftTheStock(int period) const override;
    void checkMovements(PeriodRange periods) override;
    void handOver(TCustomEcoItem &heir) override;
    void branchJoined(TVyrItem &branch) override;

private:
    bool isLiving() const; // in its tree, in a variant that is being edited
    bool paysVat() const { return !variant() || !variant()->GetOptionE(); }
    Fixed vatRateInFile(Fixed rate) const; // and back
    void takeSales(PeriodRange periods);
    Fixed priceOfSeveral(int period) const;
    void checkOpeningStock();
    void checkSoldQuantities(PeriodRange periods);
    Fixed costPriceValue(int period, int code) const;
    Fixed semiProductValue(int period, int code) const;
    void startVatRate();
    void shareOutOldExcise();
    void becomeGroup();

    // ProductUse.cpp
    void changeUse(ProductUse use);
    void takeConsumers(NormList &ofMaterial);
    void ceaseToBeSemiProduct();
    void handOverUse(TPlanProductItem &heir);
    void moveOpeningStock(int fromCode, int toCode);
    bool carriesMaterialsAlone() const;
    void dropNormsBesideMaterials();
    void updateVariantOptions() const;

    // ProductMinerals.cpp
    void settleMineralRows();
    void removeMineralRows();
    void handOverMineralRows(const TPlanProductItem &heir);
    void nameMineralRows(const QString &productName) const;

    std::uint32_t m_options = 0;
    Fixed m_vatRate = Fixed::whole(-1); // below 0: none was ever given
    Valuation m_valuation = Valuation::None;
    ProductUse m_use = ProductUse::None; // as its rows and norms stand; its flags may ask for another until Init
    NormList m_consumers{*this, NormList::Owner::SemiProduct};
    TPartnerLinksObject m_customers{*this, "TProductCustomerItem"};
    std::optional<MoneyUnit> m_oldCustomersUnit; // from a file that had no customers, until Init
    std::vector<ProductValue> m_costValues;
    std::vector<ProductCost> m_costs; // none: not asked for since the last evaluation
};

// The single products below a row, in the order of the tree.
std::vector<TPlanProductItem *> productsBelow(const TVyrItem &group);

// The same, each semi-product before all that use it. A norm that closes a circle is removed, with a warning.
std::vector<TPlanProductItem *> productsInOrderOfMaking(const TVyrItem &total);

void followProductOptions(const TVyrItem &total); // the variant's options: work in progress, own use, semi-products
bool needsProductOption(const TVyrItem &total, char option);
