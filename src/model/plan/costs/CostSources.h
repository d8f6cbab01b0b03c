#pragma once

#include "model/plan/costprice/CostModel.h"
#include "model/plan/products/PlanProductItem.h"

class TFamily;

// The rows of a plan as the cost price sees them: builds its model, and fills in one period after the other.
// Each list here has the order of the list of that name in the model.
class CostSources {
public:
    struct Product {
        TPlanProductItem *row;
        TVyrItem *mineralTax = nullptr;
        std::vector<Norm *> uses = {}, semiUses = {};
        std::size_t firstNorm = 0; // its place in m_forOutput
    };
    struct Resource {
        TVyrItem *row;
        const NormList *norms = nullptr; // none for the two that stand first
        double consumed = 0; // by all products in the period, in its measure
    };

    explicit CostSources(const TFamily &costs);

    void read(int period); // in ascending order, from 1 on
    void setOwnPrice(std::size_t resource, Fixed price); // of an own material, in the period that was read

    Costing::Model model;
    std::vector<Product> products;
    std::vector<Resource> resources;
    std::vector<TVyrItem *> shared;
    std::vector<TVyrItem *> selling; // expenses that never enter a product

private:
    void addExpenses(const TVyrItem &group);
    void addResource(TVyrItem &row, const NormList &norms);
    void placeUnexplained(const TFamily &costs);
    void addProducts(const TVyrItem &total);
    void copyNorms();
    void setAmount(std::size_t resource, Fixed money);
    void readProduct(std::size_t index, int period);
    void readNorms(const Product &bound, Costing::Product &product, int period);
    void readExpenses(int period);

    TVyrItem *m_contributions; // on the direct wages
    std::vector<std::vector<double>> m_forOutput; // by period and norm
};
