#pragma once

#include "model/plan/costprice/CostModel.h"
#include "model/plan/products/PlanProductItem.h"

class TFamily;

// As a material rounds what is used of it.
inline Fixed roundedUse(double quantity) { return Fixed::nearest(static_cast<long double>(quantity) * Fixed::Scale); }

// What the products pay for an own material, in a period and for what they open with.
struct OwnPrices {
    Fixed used = {}, opening = {};
    bool operator==(const OwnPrices &) const = default;
};

// The rows of a plan as the cost price sees them: builds its model, which reads the values of products and norms where
// they lie, and fills in the expenses. Each list here has the order of the list of that name in the model.
class CostSources {
public:
    struct Product {
        TPlanProductItem *row;
        TVyrItem *mineralTax = nullptr;
        std::vector<Norm *> uses = {}, semiUses = {};
    };
    struct Resource {
        TVyrItem *row;
        NormList *norms = nullptr; // none for the two that stand first
    };
    enum class Details { Unwanted, Wanted };

    explicit CostSources(const TFamily &costs, Details details = Details::Unwanted);

    // Each period once, from 1 on
    void read(PeriodRange periods);
    void readExpenses(PeriodRange periods); // the same, after addUpConsumption
    void setOwnPrices(std::size_t resource, int period, OwnPrices prices); // once the period is read

    Costing::Model model;
    std::vector<Product> products;
    std::vector<Resource> resources;
    std::vector<TVyrItem *> shared;
    std::vector<TVyrItem *> selling; // expenses that never enter a product

private:
    void addExpenses(const TVyrItem &group);
    void addResource(TVyrItem &row, NormList &norms);
    void placeUnexplained(const TFamily &costs);
    void addProducts(const TVyrItem &total);
    void giveFirstUnits(const TFamily &costs);
    void setAmount(std::size_t resource, int period, Fixed money);
    void readResources(PeriodRange periods);
    void readContributions(PeriodRange periods);
    void readSharedExpenses(PeriodRange periods);
    void readMineralTax(std::size_t index, PeriodRange periods);

    TVyrItem *m_contributions; // on the direct wages
};
