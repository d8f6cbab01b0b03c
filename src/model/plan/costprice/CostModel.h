#pragma once

#include "WorkInProgress.h"

#include "model/objects/VariantContext.h"
#include "model/plan/products/ProductCost.h"
#include "model/rows/PeriodRange.h"

#include <span>
#include <valarray>
#include <vector>

// The cost price of a production plan as plain data. A caller describes the products, calls `layOut`, and then for
// ascending runs of periods `addUpConsumption`, fills in the expenses and calls `costPeriods`.
//
// Money is followed expense by expense through every store: work in progress, semi-products, finished goods. So each
// expense knows its part in the cost of sales, whenever it was spent.
namespace Costing {

using Amounts = std::valarray<double>;

// An amount of money in a product, by expense.
struct Parts {
    Amounts shared; // by the index in Expenses::shared
    Amounts direct; // by the product's slots
};

// What no expense explains of an opening balance has the first place in both lists.
inline constexpr std::size_t Unexplained = 0, Contributions = 1, FirstResource = 2;

// A number for each resource, or each product, and period.
class PeriodTable {
public:
    PeriodTable() = default;
    PeriodTable(std::size_t lines, int lastPeriod) : m_width(std::size_t(lastPeriod) + 1), m_cells(lines * m_width) { }

    double &operator()(std::size_t line, int period) { return m_cells[line * m_width + std::size_t(period)]; }
    double operator()(std::size_t line, int period) const { return m_cells[line * m_width + std::size_t(period)]; }
    std::span<const double> line(std::size_t line) const { return std::span(m_cells).subspan(line * m_width, m_width); }
    void clear(PeriodRange periods);

private:
    std::size_t m_width = 0;
    std::vector<double> m_cells;
};

// An amount of money in all products, by expense and period.
struct Totals {
    std::vector<Amounts> shared; // by period
    PeriodTable direct; // by resource
};

// An expense that follows norms.
struct Resource {
    enum class Kind { Material, Wages, Other };
    Kind kind = Kind::Other;
    double openingPrice = 1; // of its measure; norms in money have the price 1
};

// A norm: a resource or a semi-product that goes into a product. Quantities are in the measure of that source.
struct Use {
    std::size_t source = 0; // index in Model::resources, or in Model::products
    bool perUnit = false; // else the norm is for the whole output
    bool passesWip = false; // else it goes straight into the output
    bool outputFollows = false; // see WipRule
    std::optional<double> enteredOpening = {};
    double openingNorm = 0; // for one unit of the opening stock
    std::span<const double> norms = {}, consumption = {}; // by period; the second only where it passes work in progress

    // Of the period
    double consumed = 0;

    // Worked out where it passes through work in progress
    WipFlow flow = {};
    double openingValue = 0; // at the start of the plan
    double held = 0, passed = 0; // money at the end of the period, and gone into its output

    double byNorm(int period, double made) const { return norms[std::size_t(period)] * (perUnit ? made : 1); }
    double consumedIn(int period, double made) const
    {
        return passesWip ? consumption[std::size_t(period)] : byNorm(period, made);
    }
};

struct ResourceUse : Use {
    std::size_t slot = 0;
};

struct SemiProductUse : Use {
    std::vector<std::size_t> slots = {}; // where the slots of the semi-product stand in the product

    // Its direct costs wait here; the indirect ones wait with the product's own.
    DirectCosts heldDirect = {};
    Amounts heldParts = {};
    double passedDirect = 0;
};

// What one unit of a product's opening stock and output has cost in a period, on average.
struct UnitCost {
    double full = 0;
    DirectCosts direct = {};
    Parts parts = {};
};

struct MineralTax {
    double amount = 0;
    std::optional<double> rateOnCost = {}; // where the amount is worked out on the cost instead
};

struct Product {
    bool semi = false, plansWip = false;
    Valuation valuation = Valuation::None;
    double openingQuantity = 0, openingValue = 0, openingWip = 0;
    std::optional<std::size_t> mineralTax = {}; // index in Expenses::shared
    std::vector<ResourceUse> uses = {};
    std::vector<SemiProductUse> semiUses = {};
    std::vector<std::size_t> resources = {}; // by slot: all that is in it, its semi-products' too

    // By period; the last three are empty where the product has none.
    struct Plan {
        std::span<const Fixed> stock = {}, made = {}, sold = {}, revenue = {}, price = {};
        std::span<const Fixed> toMaterials = {}, wipPercent = {};
        std::vector<int> evenSales = {}; // the periods in which customers bring back exactly what others buy
        std::vector<MineralTax> taxes = {};
    } plan = {};

    // The period that is being costed, from the plan
    struct Period {
        int number = 0;
        double stockBefore = 0, made = 0, sold = 0, toMaterials = 0; // quantities
        double revenue = 0;
        double lent = 0; // the quantity that leaves although nothing is there, once it is known what one costs
        std::optional<double> wipPercent = {};
        MineralTax tax = {};
    } period = {};

    // Its results
    std::span<ProductValue> values = {}; // by period, if the caller wants them
    ProductCost cost = {}; // this and the others: of the period
    double taxBase = 0; // with a rate on the cost, which also sets the amount of the tax
    double openingExcess = 0; // the rows' opening work in progress above the product's
    double unassignedWip = 0; // of the opening balance, what nothing carries: it never leaves
    double openingWipShare = 0; // of the costs of period 1, what stands in it
    Parts output = {}, stock = {};

    // Carried between the steps and the periods
    DirectCosts spent = {}, finished = {}, stockDirect = {}, wipDirect = {};
    double outputOverheads = 0, stockOverheads = 0; // the overheads among the shared parts
    double wipIndirect = 0;
    Amounts wipShared = {};
    struct Overdrawn { // what a stock below zero has cost, while that of a period is worked out; negative
        double value = 0, overheads = 0;
        DirectCosts direct = {};
        Parts parts = {};
    };
    std::optional<Overdrawn> overdrawn = {};

    // What leaves although nothing is there costs what one did last. Before there was any, it costs what the first one
    // will: a run finds that as `firstUnit`, and the next one is given it as `lastUnit`.
    bool hasBeenThere = false, isMissedBefore = false;
    std::optional<UnitCost> lastUnit = {}, firstUnit = {};
    std::span<UnitCost> units = {}; // of the periods of one batch; of a semi-product, or for the details

    bool bearsOverheads() const
    {
        return !semi || (valuation != Valuation::Materials && valuation != Valuation::DirectCosts);
    }
    double openingUnitCost() const { return openingQuantity != 0 ? openingValue / openingQuantity : 0; }
    bool isInFirstPeriod() const { return period.number == 1; }
    double available() const { return std::max(period.stockBefore, 0.0) + period.made + period.lent; }
    double byNorm(const Use &use) const { return use.byNorm(period.number, period.made); }
    bool opensWithWip() const { return isInFirstPeriod() && openingWip > 0; }
    WipRule wipRule(const Use &use) const // a norm that was entered in spite of the opening balance counts
    {
        const bool outputFollows = use.outputFollows && !(opensWithWip() && byNorm(use) != 0);
        return {period.wipPercent, outputFollows, period.made > 0};
    }
    UnitCost &unitIn(int number) const { return units[std::size_t(number) % units.size()]; }
};

// The expenses of one period that follow no norms.
struct Expenses {
    Amounts shared = {}; // 0 for the taxes of single products
    double contributionRate = 0, selling = 0;

    // Worked out
    double allShared = 0, overheads = 0;
    double sharingBase = 0, sellingBase = 0; // of all products

    double sellingCostsOf(const ProductCost &cost) const
    {
        return selling > 0 && sellingBase > 0 ? selling * cost.sellingBase / sellingBase : 0;
    }
};

struct Model {
    int sharing = CostSharing::Revenue; // of the costs without norms
    std::vector<Resource> resources = std::vector<Resource>(FirstResource);
    std::vector<Product> products = {}; // a semi-product stands before all that use it
    std::size_t sharedCount = 1;
    std::size_t overheadCount = 1; // these stand first among the shared, before the direct costs without norms
    bool wantsDetails = false; // the whole ProductCost of each product and period, and the unit costs of all
    bool outputDiffers = false; // from what is spent: there are semi-products or work in progress; set by layOut

    // What the products consume
    PeriodTable consumed = {}; // by resource
    PeriodTable usedAsSemi = {}, usedByFinalProducts = {}; // by product

    // The caller's
    std::vector<Expenses> expenses = {}; // by period
    PeriodTable spent = {}, price = {}; // by resource
    PeriodTable contributionBase = {}; // of wages: the share on which contributions are due

    // Results. What no product takes is sold at once.
    Totals sold = {}, toMaterials = {}, inProgress = {}; // in progress in period 0: at the start of the plan
    Totals finished = {}; // this and the next two only where the output differs
    PeriodTable finishedByOwnNorms = {}, finishedQuantity = {}; // by the products that name the resource

    std::vector<UnitCost> units = {}; // the products have their share of them
};

// Once the products and their uses stand: gives each resource its slot and sizes all that is carried.
void layOut(Model &model, int lastPeriod);

void addUpConsumption(Model &model, PeriodRange periods);

// Is told while a product holds the results of a period.
class CostObserver {
public:
    virtual ~CostObserver() = default;
    virtual void costed(std::size_t product) = 0;
};

// Afterwards all products hold the results of the last period. Put back as they were, they can be costed again.
void costPeriods(Model &model, PeriodRange periods, CostObserver *observer = nullptr);

// Whether the output of a period, which was costed, should have borne costs without norms, but there is no base to
// share them by. They are cost of sales then.
bool lacksSharingBase(const Model &model, int period);

Parts partsInProgress(const Product &product);

} // namespace Costing
