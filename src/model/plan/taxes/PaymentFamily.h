#pragma once

#include "model/families/Family.h"
#include "model/variant/Messages.h"

// The two kinds of payment rows. Their numbers are the flags by which the rows tell their kind.
enum class PaymentKind : int { Wages = EcoSet{EcoFlag::Staff}.word(), Taxes = EcoSet{EcoFlag::Tax}.word() };

// The terms on which wages and taxes are paid: one row for the wages, and one for each tax, which the tax makes.
class TPaymentFamily final : public TFamily, public CommandTarget {
public:
    static constexpr const char *ClassName = "TPaymentFamily";

    TPaymentFamily() : TFamily(Family::Payments) { }

    bool IsPercentMode(PaymentKind kind) const; // repayments are planned as shares of the payables, else in money
    void SetPercentMode(PaymentKind kind, bool on);
    void AutoPrognose(PaymentKind kind); // the usual terms, in place of those entered

    const char *className() const override { return ClassName; }
    bool IsItemApplicable(const TVyrItem &row) const override; // as its tax is
    void CloneTo(TFamily &target) const override;
    void LoadTailFromStream(TagReader &reader) override;
    void Parse() override;
    void Evaluate(int from, int to) override;
    std::optional<Param> GetParam(int question, int index, int extra) const override;
    bool handle(VmMessage &message) override;

private:
    void sortByGroup();
};
