#pragma once

#include "model/families/DatedFamily.h"
#include "model/families/TreeFamily.h"

// The taxes of a plan and their bases. The standard rows come from the global family, with the rates that the law
// sets for the plan's years. Three totals group the taxes by where they stand in the profit: among the costs, among
// the other expenses, or after the profit. The family of profit evaluates the last of them, once it has their bases.
class TTaxFamily final : public TTreeFamily, public OptionUser, public DatedFamily {
public:
    static constexpr const char *ClassName = "TTaxFamily";

    TTaxFamily() : TTreeFamily(Family::Taxes) { }

    const char *className() const override { return ClassName; }
    bool IsCostFamily() const override { return true; }
    void Parse() override;
    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &target) const override;
    void optionChanges(char letter, bool on) override;
    void ShiftByMonths(int) override { InitSalaryTaxesRates(); }

    // Of the contributions and the taxes that are rows of the costs, one takes the place of another.
    bool isCostTax(const TVyrItem &tax) const;
    void moveCostTax(TVyrItem &tax, const TVyrItem &target);

    void LoadTailFromStream(TagReader &reader) override;

protected:
    void joined() override { takeStandardRows(); } // families that are parsed earlier need the rates

private:
    void takeStandardRows();
    TVyrItem &CopyFromGlobal(const TVyrItem &pattern);
    void placeBehind(const TVyrItem &before, TVyrItem &row);
    void InitSalaryTaxesRates();
    void mendOldRows();
    void groupRows();
    void placeAssetTax(RowKey tax, bool inCosts);
    void borrowCostTaxes();

    std::size_t m_taxesBeforeContributions = 0; // files don't keep it
};

// The taxes that count as costs are rows of the costs. Makes those that a plan lacks, which may be older than a tax.
void ensureTaxesInCosts(TFamily &costs);

// Lists these rows below a total, in place of those that it had borrowed. Its windows hear of a difference.
void relistAddends(TVyrItem &total, const std::vector<Addend> &addends);

void registerTaxes();
