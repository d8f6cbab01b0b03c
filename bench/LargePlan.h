#pragma once

#include "model/variant/Project.h"

// Fills an empty plan of production: 200 materials, 10 norms a product and 50 overheads.
class LargePlan {
public:
    enum Scope {
        Production,
        ProductsFirst, // the same, but the materials come after the products, and so have a blank norm for most
        Enterprise, // also 50 counterparties who pay late, 200 fixed assets and 10 loans
        Workshops, // that enterprise with three levels of semi-products, and work in progress in every product
        Unfinished, // products whose work in progress goes by norms, without the consumption: each norm is a problem
    };

    LargePlan(TProject &plan, Scope scope, std::size_t productCount);

    TVyrItem &lastProduct() const { return *m_products.back(); }
    TVyrItem &firstMaterial() const { return *m_materials.front(); }
    TVyrItem &firstAsset() const { return *m_firstAsset; } // of an enterprise

private:
    bool isEnterprise() const { return m_scope == Enterprise || m_scope == Workshops; }
    TVyrItem &add(RowKey group, const char *className, ItemParams params) const;
    void addMaterial();
    void addProduct(bool isSemi);
    void fillNorms(std::size_t product) const;
    void useSemiProducts(std::size_t perLevel) const;
    void addPartners() const;
    void chooseOnlyPartner(TVyrItem &row, int group, int role, std::size_t number) const;
    void addAsset(int number);
    void addLoan(int number) const;

    TProject &m_plan;
    const Scope m_scope;
    std::vector<TVyrItem *> m_materials, m_products;
    TVyrItem *m_firstAsset = nullptr;
};
