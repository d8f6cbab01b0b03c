#pragma once

#include "Norm.h"

#include <functional>
#include <memory>

constexpr bool isByNorms(Entry entry) { return entry == Entry::Unit || entry == Entry::Volume; }

// The norms of one resource, one for each product that uses it: a member of materials, variable costs and
// semi-products.
class NormList {
public:
    enum class Owner { Cost, SemiProduct };
    explicit NormList(TVyrItem &resource, Owner owner = Owner::Cost) : m_resource(resource), m_owner(owner) { }

    TVyrItem &resource() const { return m_resource; }
    bool isOfSemiProduct() const { return m_owner == Owner::SemiProduct; }

    // What the numbers mean. The resource keeps it true, so that loops need not ask up the tree.
    Entry entry() const { return m_entry; }
    bool inMoney() const { return m_inMoney; }
    void follow(Entry entry, bool inMoney); // the numbers stay
    void convertTo(Entry entry); // they keep their meaning; Whole drops all norms, leaving it adds all products
    void convertMeasure(bool inMoney, const std::function<double(int period)> &priceOf);
    void rescale(double factor); // one old unit of the resource is so many new ones

    // Its norms, in the user's order
    int size() const { return int(m_norms.size()); }
    bool empty() const { return m_norms.empty(); }
    auto begin() const { return m_norms.begin(); } // for (const auto &norm : list) norm->...
    auto end() const { return m_norms.end(); }
    Norm *find(const TVyrItem &product) const;
    Norm &ensure(TVyrItem &product); // finds or adds
    void addAllProducts(); // every leaf under the variant's revenue total
    void remove(const Norm &norm);
    void clear();
    void move(int from, int to);
    void sortByName();

    void bind(); // once all products stand; drops norms whose product is missing
    void moveTo(NormList &other); // to the first child and back, or between a semi-product and an own material
    void copyTo(NormList &other) const; // of another variant, by date; bound at its Init

    // An evaluation asks for the use, works out the price of each period and tells it.
    std::vector<Fixed> workOutUse(PeriodRange periods) const; // by period: of all products, in the list's measure
    // While the cost price runs, which adds up the use anyway.
    void setKnownUse(std::span<const double> use) { m_knownUse = use; }
    // What the products pay for one unit; period 0: for their opening work in progress.
    void valueAt(int period, Fixed price);
    void valueAt(int period, double exactPrice);
    double price(int period) const { return m_prices[period]; }
    Fixed total(int period, int code) const; // a NormValue, over all products

    void load(TagReader &reader);
    void save(TagWriter &writer) const;

private:
    friend class Norm;
    friend class NormTarget;

    void changed(int period) const;
    void link(Norm &norm, NormTarget &target);
    void erase(const Norm &norm);
    void addProductsUnder(const TVyrItem &group);
    void multiply(const std::function<double(int period)> &factorOf); // all that is kept in the list's measure
    std::vector<double> addUpUse(PeriodRange periods) const;
    int productFamily() const;
    bool isForProducts() const; // else for services, which have no output beside their sales

    TVyrItem &m_resource;
    const Owner m_owner;
    Entry m_entry = Entry::Whole;
    bool m_inMoney = false;
    int m_volumeColumn = 0;
    PeriodReals m_prices;
    std::span<const double> m_knownUse; // by period
    std::vector<std::unique_ptr<Norm>> m_norms;
};

inline TVyrItem &Norm::resource() const { return m_list->resource(); }
inline bool Norm::HasWIP() const { return m_target && m_target->keepsInProgress(*this); }

inline double Norm::volume(int period) const { return ofProduct(period, m_list->m_volumeColumn); }

inline double Norm::forOutput(int period) const
{
    const double entered = norms()[period];
    return m_list->entry() == Entry::Unit ? entered * volume(period) : entered;
}

inline double Norm::usedMoney(int period) const
{
    return m_list->inMoney() ? used(period) : used(period) * m_list->price(period);
}

inline double Norm::finishedMoney(int period) const
{
    if (HasWIP())
        return passed[period];
    return m_list->inMoney() ? forOutput(period) : forOutput(period) * m_list->price(period);
}
