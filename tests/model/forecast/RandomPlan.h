#pragma once

#include "tests/model/TestPlan.h"

#include <random>

class TCustomerItem;
class TFundsItem;
class TLoanItem;
class TNewFundsItem;
class TPartnerItem;

// A plan of any kind that is filled and edited at random, as its windows would do it. A seed always gives the same
// plan. The activity follows from the seed, so that any six in a row have them all, and both tax regimes.
class RandomPlan : public TestPlan {
public:
    enum Supply { Enough, Late, Short }; // whether what is lacking is made and bought
    explicit RandomPlan(std::uint32_t seed, Supply supply = Enough);

    const char *edit(); // one command; answers what it has done
    void changeCharacteristics();
    void settle(Supply supply = Enough); // also enters the opening balance: then there are rarely other errors
    std::string loseAndRegain(); // clears something that was typed, or reverses it, and types it again; answers what
    // A percentage that was typed before there is a debt becomes an amount with the first one, where amounts are kept.
    void typeKeptRepayments();
    // Who repays a debt in full repays its VAT, so a correction of that ends as soon as the debt has another VAT.
    void repayAllVatWithDebts();
    void tryVatRates(); // other general ones, then again those that there were
    void enterNormsBy(Entry entry);
    void keepNorms(); // those of the first period in all others, or of the one before
    std::string shareWithAnotherPartner(); // half of what a customer buys or a supplier sells; answers of which row
    void addIdleRows(); // which are never sold or bought
    void takeBack(RowKey costs); // all that is entered below that row, with the other sign
    void useLoans(bool forInvestments);
    void sellHalvesOfAssets(); // wherever something is to be sold, and soon after new ones are commissioned
    void typeLaterPrices();
    void chooseWhatFollows(); // from the other: a norm or the consumption
    void pauseOutput();
    void resumeOutput();
    void dragRow();
    void dragPartner();
    void planWriteOffs(); // sets schedules by hand, under the agricultural tax

    struct Cell {
        RowKey row;
        int code, period;
    };
    std::vector<Cell> typeZeros(); // over many of the rates, terms and shares; answers where they stand
    TestPlan withLaterEnd() const;

    // In each period agreements pay the interest and the VAT that accrue, unless another amount was typed there.
    testing::AssertionResult paysWhatAccrues() const;

private:
    using Rows = std::vector<TVyrItem *>;
    static VariantHost *host(); // whose user reads the messages

    // Chance. No expression asks twice, as compilers differ in what they evaluate first.
    int below(int end) { return int(m_random() % std::uint32_t(end)); }
    int between(int least, int most) { return least + below(most - least + 1); }
    bool oneIn(int cases) { return below(cases) == 0; }
    double amount(double about); // from a half to one and a half of that, with two decimals
    Numbers amounts(double about, int gapInEach = 6);
    Numbers madeOrBought(double about, int gapInEach); // in some plans only from the second period on
    Numbers withReturns(Numbers values);
    template<class Choices> auto oneOf(const Choices &choices)
    {
        return choices[std::size_t(below(int(std::size(choices))))];
    }
    template<class Choice> Choice oneOf(std::initializer_list<Choice> choices) { return oneOf(std::vector(choices)); }

    int last() const { return plan->periods().lastIndex(); }
    Rows leavesOf(RowKey group) const;
    Rows soldRows() const;
    Rows boughtRows() const;
    Rows usersRows(int family) const;
    std::vector<TPlanProductItem *> products() const;
    std::vector<TExpensesItem *> resourcesByNorms() const;
    void type(TVyrItem &target, int code, const Numbers &values, int first = 1); // where the row lets it be typed
    void notePayments(const TVyrItem &target, int code, PeriodRange periods);
    void shift(int months);
    TVyrItem &add(TVyrItem &parent, const char *className, ItemParams params);
    Fixed anyVatRate() { return Fixed::whole(oneOf({18, 18, 10, 0})); }

    // RandomPlan.cpp
    void create(int kindOfPlan);
    void addPartners();
    std::vector<TCustomerItem *> choosePartners(TVyrItem &owner, int group);
    void addRevenue() { addRevenueUnder(row(TotalRow::Revenue)); }
    void addRevenueUnder(TVyrItem &group);
    ItemParams anyProduct();
    void payCustomsAhead(TVyrItem &goods);
    void planProduct(TPlanProductItem &product);
    void giveUpProduct();
    void planSales(TVyrItem &sold);
    void bringBackWhatOthersBuy(std::span<TCustomerItem *const> customers);
    void planMineralTaxes();
    void addResource();
    void planPurchases(TVyrItem &bought);
    void planNorms(TVyrItem &resource, double about);
    void addWorkers();
    void addCost();
    void addAsset();
    void planOldAsset(TFundsItem &asset);
    void planInvestment(TNewFundsItem &asset);
    void sellAsset();
    void addLoan();
    void typeSchedule(TLoanItem &loan);
    void addLease();
    void addTax();
    void planOtherRows();
    void planOpeningDebts();
    void planTerms();
    void planTermsOf(TPartnerItem &partner);
    void overpay();
    void planPayments();
    void repayInMoney();
    void correctTerms();

    // RandomPlanBalance.cpp
    bool makeWhatIsLacking();
    bool buyWhatIsLacking();
    bool topUp(TVyrItem &stock, int stockCode, TVyrItem &source, int code);
    bool makeGood(TVyrItem &stock, int stockCode, TVyrItem &source, int code);
    void planConsumption(const TPlanProductItem &product);
    void payInAdvance();
    void chargeAllOil();
    bool coverOpeningWork();
    void enterOpeningBalance();

    // RandomPlanEdits.cpp
    void retype();
    void retypeNorm();
    void addRowBelow();
    void gatherRows();
    void removeRow();
    void removeOrRestoreCost();
    void removePartner();
    void changePartner();
    void changeProduct();
    void changeEntry();
    void changeResource();
    void changeUnit();
    void changeAsset();
    void changeAgreement();
    void changePolicy();

    struct Typed {
        RowKey row;
        int code, first, last;
    };
    struct TypedPayment {
        QString agreement;
        QDate from, to;
    };
    const bool m_startsLate;
    std::mt19937 m_random;
    std::vector<Typed> m_typed;
    std::vector<TypedPayment> m_typedPayments; // of interest and of the VAT on leases
    Supply m_supply = Enough;
    int m_names = 0;
};
