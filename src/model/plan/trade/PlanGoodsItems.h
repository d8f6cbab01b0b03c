#pragma once

#include "model/economy/revenue/GoodsItem.h"
#include "model/partners/WithPartners.h"

// The value codes that planned goods have beside those of GoodsCode. All are money unless they say otherwise.
namespace PlanGoodsCode {
enum Code : int {
    CustomersSum = 10, // the names that partner rows have for sums and prices
    CustomersPrice = 12,
    SuppliersSum = 14,
    SuppliersPrice = 16,

    ExportDuty = 13,
    StockValue = 17, // at cost, at the end of the period; period 0: the opening stock
    CustomsPayments = 21, // the next three together
    ImportDuty = 22,
    ImportVat = 24,
    ImportExcise = 25,
    PurchaseVat = 28,
    AcquisitionCost = 52, // what is bought, with import duty and excise
    LostValue = 53, // what the goods lost in storage have cost

    // Over the displayed period that ends with the one asked for
    ShownBoughtQuantity = 205,
    ShownAcquisitionCost = 252,
    ShownLostValue = 253,
};
} // namespace PlanGoodsCode

namespace GoodsOption {
inline constexpr std::uint32_t Excise = 0x4;
}

// What planned goods and their groups have in common; by itself, the total of all goods.
class TCustomPlanGoodsItem : public TCustomGoodsItem {
public:
    using TCustomGoodsItem::TCustomGoodsItem;

    Fixed GetGoodsSumValue(int period) const override;
    Fixed GetNDSRate() const override;

    Fixed GetData(int period, int code) const override;
    Fixed GetIntervalValue(int code, int from, int to) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

protected:
    void sumUp(PeriodRange periods) override;

private:
    Fixed lostValue(int period) const;
};

// A kind of goods, or a group of them. Its sales and purchases are those of its customers and suppliers.
class TGoodsItem final : public WithPartnersAndVat<TCustomPlanGoodsItem> {
public:
    static constexpr const char *ClassName = "TGoodsItem";
    explicit TGoodsItem(const RowClass &rowClass) :
        WithPartnersAndVat(rowClass, {.customers = "TGoodsCustomerItem", .suppliers = "TGoodsSupplierItem"})
    {
    }

    bool IsExcisable() const { return (m_options & GoodsOption::Excise) != 0; }
    bool partnersBearExcise() const override { return IsExcisable(); }
    std::uint32_t GetOptions() const override { return m_options; }
    void SetOptions(std::uint32_t options) override;

    bool isPricedLater(int period) const; // what is sold before it costs what later purchases do

    void CreateParam(const ItemParams &params) override;
    void Init() override;
    void evaluate(PeriodRange periods) override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    bool isEnteredHere(int period, int code) const override;
    void handOver(TCustomEcoItem &heir) override;

private:
    void takeOverPartners(int period);
    Fixed acquisitionPrice(int period) const;
    Fixed priceBeyondStock(int period);
    void carryGoods(int period);
    bool countsQuantities() const;
    void checkOpeningStock();
    void checkClosingStock();
    void checkPurchases(PeriodRange periods);
    void checkSoldQuantities(PeriodRange periods);
    void loadOldMoneyUnits(TagReader &reader);

    std::uint32_t m_options = 0;
    struct OldUnits {
        MoneyUnit supplier, customer;
    };
    std::optional<OldUnits> m_oldUnits; // from a file without partner rows, until Init makes them
};

void registerPlanGoodsRows();
