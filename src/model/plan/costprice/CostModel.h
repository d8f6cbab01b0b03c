#pragma once

#include "WorkInProgress.h"

#include "model/objects/VariantContext.h"
#include "model/plan/products/ProductCost.h"

#include <span>
#include <valarray>
#include <vector>

// The cost price of a production plan as plain data. A caller describes the products once, then fills in one period
// after the other and calls `costPeriod`.
//
// Money is followed expense by expense through every store: work in progress, semi-products, finished goods. So each
// expense knows its part in the cost of sales, whenever it was spent.
namespace Costing {

using Amounts = std::valarray<double>;

// An amount of money, by expense.
struct Parts {
    Amounts shared; // by the index in Model::shared
    Amounts direct; // in a product by its slots, elsewhere by the index in Model::resources
};

// What no expense explains of an opening balance has the first place in both lists.
inline constexpr std::size_t Unexplained = 0, Contributions = 1, FirstResource = 2;

// An expense that follows norms.
struct Resource {
    enum class Kind { Material, Wages, Other };
    Kind kind = Kind::Other;
    double openingPrice = 1; // of its measure; norms in money have the price 1

    // Of the period
    double amount = 0, price = 1;
    double contributionBase = 0; // of wages: the share on which contributions are due
};

// A norm: a resource or a semi-product that goes into a product.
struct Use {
    std::size_t source = 0; // index in Model::resources, or in Model::products
    bool passesWip = false; // else it goes straight into the output
    bool outputFollows = false; // see WipRule
    std::optional<double> enteredOpening = {};

    // Of the period, in the measure of the source
    double consumed = 0, byNorm = 0;

    // Worked out where it passes through work in progress
    WipFlow flow = {};
    double openingValue = 0; // at the start of the plan
    double held = 0, passed = 0; // money at the end of the period, and gone into its output
};

struct ResourceUse : Use {
    double firstNormPerUnit = 0; // explains an opening stock when period 1 has no output
    std::size_t slot = 0;
};

struct SemiProductUse : Use {
    std::vector<std::size_t> slots = {}; // where the slots of the semi-product stand in the product

    // Its direct costs wait here; the indirect ones wait with the product's own.
    DirectCosts heldDirect = {};
    Amounts heldParts = {};
    double passedDirect = 0;
};

struct Product {
    bool semi = false, plansWip = false;
    Valuation valuation = Valuation::None;
    double openingQuantity = 0, openingValue = 0, openingWip = 0;
    std::optional<std::size_t> mineralTax = {}; // index in Model::shared
    std::vector<ResourceUse> uses = {};
    std::vector<SemiProductUse> semiUses = {};
    std::vector<std::size_t> resources = {}; // by slot: all that is in it, its semi-products' too

    struct Period {
        double stockBefore = 0, made = 0, sold = 0, toMaterials = 0; // quantities
        double revenue = 0, price = 0;
        std::optional<double> wipPercent = {};
        double tax = 0; // on the mineral
        std::optional<double> taxOnCost = {}; // its rate, where it is worked out on the cost instead
    } period = {};

    // Results
    ProductCost cost = {};
    double taxBase = 0; // with taxOnCost, which also sets period.tax
    double openingExcess = 0; // the rows' opening work in progress above the product's
    double unassignedWip = 0; // of the opening balance, what nothing carries: it never leaves
    double openingWipShare = 0; // of the costs of period 1, what stands in it
    Parts output = {}, stock = {};
    Parts unit = {}; // in one unit of the opening stock and the output; see Model::keepsUnitParts

    // Carried between the steps and the periods
    DirectCosts spent = {}, finished = {}, stockDirect = {}, soldDirect = {}, wipDirect = {};
    double usedAsSemi = 0, wipIndirect = 0;
    Amounts wipShared = {};

    bool bearsOverheads() const
    {
        return !semi || (valuation != Valuation::Materials && valuation != Valuation::DirectCosts);
    }
    double available() const { return std::max(period.stockBefore, 0.0) + period.made; }
    WipRule wipRule(const Use &use) const { return {period.wipPercent, use.outputFollows, period.made > 0}; }
};

struct Model {
    int sharing = CostSharing::Revenue; // of the costs without norms
    std::vector<Resource> resources = std::vector<Resource>(FirstResource);
    std::vector<Product> products = {}; // a semi-product stands before all that use it
    std::size_t overheadCount = 1; // these stand first in `shared`, before the direct costs without norms
    bool keepsUnitParts = false; // of all products, not only of semi-products
    bool outputDiffers = false; // from what is spent: there are semi-products or work in progress; set by layOut

    // Of the period
    bool isFirst = true;
    Amounts shared = Amounts(1); // 0 for the taxes of single products
    double contributionRate = 0, sellingCosts = 0;

    // Results of the period. What no product takes is sold at once.
    double baseTotal = 0;
    Parts sold = {}, toMaterials = {}, inProgress = {};
    Parts finished = {}; // only where the output differs
    Parts openingInProgress = {}; // at the start of the plan
};

// Once the products and their uses stand: gives each resource its slot and sizes all that is carried.
void layOut(Model &model);

void costPeriod(Model &model);

Parts partsInProgress(const Product &product); // by its slots

} // namespace Costing
