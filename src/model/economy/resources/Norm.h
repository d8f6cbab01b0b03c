#pragma once

#include "model/rows/VyrItem.h"

#include <functional>
#include <memory>

class NormList;
class NormTarget;

// A real number for each period. It takes no memory before its first value other than 0.
class PeriodReals {
public:
    double operator[](int period) const
    {
        return std::size_t(period) < m_values.size() ? m_values[std::size_t(period)] : 0;
    }
    bool set(int period, double value, int lastPeriod) // false: it had that value
    {
        if (period < 0 || period > lastPeriod || (*this)[period] == value)
            return false;
        upTo(lastPeriod);
        m_values[std::size_t(period)] = value;
        return true;
    }
    std::span<const double> upTo(int lastPeriod) // from period 0; stays valid, and follows `set`, until `clear`
    {
        if (m_values.size() <= std::size_t(lastPeriod))
            grow(lastPeriod);
        return m_values;
    }
    bool isEmpty() const { return m_values.empty(); }
    void clear() { m_values = {}; }

private:
    void grow(int lastPeriod);

    std::vector<double> m_values;
};

// What Norm::GetValue answers. "Measure": money where the norms are kept in money, else the resource's unit.
namespace NormValue {
enum Code {
    Entered = 0, // the norm as it was typed: for one unit or for the whole output; measure
    ForOutput = 1, // the norm for the whole output; measure
    FinishedQuantity = 3, // went into the finished output
    OpeningInProgress = 6, // period 0: the opening work in progress as it was entered; measure
    FinishedMoney = 14,
    UnitMoney = 30, // in one unit of the finished output
    UnitQuantity = 31,
    UsedMoney = 33, // taken from the store in the period
    UsedQuantity = 34,
    SoldMoney = 100, // in what was sold of the product
    StockUnitMoney = 130, // in one unit of the product's stock, on average
    StockUnitQuantity = 131,
    InProgressQuantity = 132, // at the end of the period
    InProgressMoney = 133,
    OpeningMoney = 186, // period 0: the opening work in progress in money
    FinalMoney = 300, // of a plan: in the output that is no semi-product; in such, what others have finished of it
    FinalQuantity = 301,
};
} // namespace NormValue

// What was entered of a norm, in its list's measure.
struct NormEntries {
    PeriodReals norm;
    PeriodReals consumed; // with work in progress: taken from the store
    bool entersFirstConsumption = false; // else that of period 1 follows where a plan opens with work in progress
    std::optional<double> openingInProgress; // none: estimated from the first period
    bool keepsOpening = false; // nobody entered that: it is the estimate from when other figures were entered

    // What one unit of the opening stock has taken, where no period tells it: a longer plan knew that from later ones,
    // or it was entered for one unit while there was no output.
    double openingNorm = 0;
};

// How much of one resource goes into one product. The resource owns it (NormList), the product lists it (NormTarget).
class Norm : public NormEntries {
public:
    Norm(NormList &list, int productIdent) : m_list(&list), m_productIdent(productIdent) { }
    ~Norm();
    Norm(const Norm &) = delete;
    Norm &operator=(const Norm &) = delete;

    NormList &list() const { return *m_list; }
    TVyrItem &resource() const;
    TVyrItem &product() const { return *m_product; } // once the list is bound
    int productIdent() const { return m_product ? m_product->GetIdentNo() : m_productIdent; }
    bool HasWIP() const; // the resource passes through the product's work in progress
    bool hasEntries() const; // which the user would miss
    bool isBlank() const // loops may skip it
    {
        return norm.isEmpty() && consumed.isEmpty() && !openingInProgress && openingNorm == 0;
    }

    // In the list's measure
    double volume(int period) const; // of the product: made, or of a service, sold
    double forOutput(int period) const; // the norm for all of it
    double used(int period) const { return HasWIP() ? consumption()[period] : forOutput(period); }
    double normOfOpeningStock() const; // what one unit of it has taken

    double usedMoney(int period) const;
    double finishedMoney(int period) const;
    double finishedQuantity(int period) const;

    // By code, for windows and the import. SetValue is an edit: the resource is out of date from that period on.
    double GetValue(int period, int code) const;
    Fixed GetShownValue(int period, int code) const; // money over the displayed period, in the displayed unit
    void SetValue(int period, int code, double value);
    void ClearValues();

    // With work in progress: the consumption that the norm asks for
    void consumeByNorm();
    bool hasOwnConsumption() const; // another was entered
    void forgetConsumptionByNorm(); // unless it has its own

    // Where a percentage stays in progress, the norm follows from the consumption or the other way round. Evaluations
    // leave both as they were entered and work out the one that follows; where it can't, it is the entered one.
    enum class Result : char { None, Norm, Consumption };
    Result result() const { return m_result; }
    const PeriodReals &norms() const { return m_result == Result::Norm ? workedOut : norm; }
    const PeriodReals &consumption() const { return m_result == Result::Consumption ? workedOut : consumed; }
    void setResult(Result result); // what was worked out before becomes an entry

    // Whoever only looks at the other way gets back what was entered, also if the figures can't all come true. The
    // output is all that results follow from besides the entries.
    void switchResult(Result result, std::vector<Fixed> output);
    bool takeBack(Result result, std::span<const Fixed> output); // false: an entry or the output has changed since

    // The resource in one unit of the product's stock: what was there and what was made, on average.
    struct Content {
        double money = 0, quantity = 0;
    };
    Content contentAfter(Content before, int period) const;
    Content contentAt(int period) const; // worked out from the first period on
    void openWith(Content content); // of a fact variant's opening stock
    void CalcRealizeData(int period); // keeps it; periods in ascending order

    // Worked out by evaluations, which never write into a blank norm
    PeriodReals workedOut; // the result
    PeriodReals passed; // with work in progress: money passed on to the finished output
    PeriodReals stockUnitMoney, stockUnitQuantity, inProgressQuantity, inProgressMoney;

private:
    friend class NormList;
    friend class NormTarget;

    void convertToVolume();
    void convertToUnit();
    // With work in progress: what the norm must ask for in all, from period 1 on, for the same costs
    std::vector<double> finishedInOtherMeasure(const std::function<double(int period)> &factorOf) const;
    void finish(std::span<const double> amounts);
    void keepOpening();
    void estimateOpening(); // again
    std::optional<int> firstForOutput() const; // the first period with both a norm and output
    std::optional<int> periodOfOpeningNorm() const;
    void edited(int period);
    double plannedValue(int period, int code) const;
    double ofProduct(int period, int column) const
    {
        return double(m_product->value(period, column).raw()) / Fixed::Scale;
    }

    NormList *m_list;
    TVyrItem *m_product = nullptr;
    NormTarget *m_target = nullptr; // the same row
    int m_productIdent;
    Result m_result = Result::None;
    struct Remembered {
        NormEntries entries;
        Result result;
        std::vector<Fixed> output;
    };
    std::unique_ptr<Remembered> m_remembered;
};

// The side of a product or service: the norms that name it. They end with it.
class NormTarget {
public:
    explicit NormTarget(TVyrItem &row) : m_row(row) { }
    virtual ~NormTarget();

    std::span<Norm *const> norms() const { return m_norms; } // of materials and variable costs
    std::span<Norm *const> filledNorms() const; // of those: a new material brings a blank one for every product
    std::span<Norm *const> semiProductNorms() const { return m_semiProductNorms; } // of the semi-products that it uses
    void moveNormsTo(NormTarget &other); // to the first child, and back from the last one
    void rescaleNorms(double factor); // one old unit of the product is so many new ones

    virtual bool keepsInProgress(const Norm &) const { return false; }
    virtual bool canUse(const NormList &) const { return true; }

private:
    friend class Norm;
    friend class NormList;

    void attach(Norm &norm);
    void detach(Norm &norm);

    TVyrItem &m_row;
    std::vector<Norm *> m_norms, m_semiProductNorms;
    mutable std::optional<std::vector<Norm *>> m_filledNorms; // a cache
};
