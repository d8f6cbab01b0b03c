#pragma once

#include "Agreement.h"
#include "LoanSchedule.h"
#include "TypedPeriods.h"

#include "model/rows/DescItem.h"

enum class LoanKind { Credit, Loan, BudgetLoan };
enum class LendingBudget { Federal, Regional, Local };

// What is agreed about a loan. A debt of the plan's start has no creditor, dates or rate.
struct LoanItemCreateStruct {
    bool isNewAgreement = true; // concluded within the plan; else owed at its start
    LoanKind kind = LoanKind::Credit;
    int number = 1; // among the agreements, or among the debts
    QString name = {}, creditor = {};
    AgreementTerm term = {};
    QDate interestStart = {};
    MoneyUnit unit = {};
    Fixed annualRate = {}; // per cent
    LendingBudget budget = LendingBudget::Federal; // of a budget loan
    bool longTerm = false; // of an agreement it follows from the term
    bool forInvestments = true;
    bool compound = false;
    // In some periods. Without it all follow the agreement.
    bool rateTyped = false, interestTyped = false;

    bool operator==(const LoanItemCreateStruct &) const = default;
};

// One borrowing of a plan, with its schedule.
class TLoanItem final : public TDescItem {
public:
    static constexpr const char *ClassName = "TLoanItem";

    // Money but for the rate. The first eight are its columns too.
    enum LoanSeriesCode : int {
        Balance = 0, // owed at the period's end
        Obtained = 1,
        Repaid = 2,
        InterestAccrued = 3,
        InterestToPay = 4,
        InterestRest = 5,
        InterestCumulative = 6, // kept for the schedule, answered as 0
        PeriodRate = 7, // per cent
        Converted = 8, // added to a code: in the variant's currency, which changes no amount
        Held = 16, // added to a code: outside the term the balance is what is still owed, not 0
    };

    // The lines of an agreement's schedule, from the top. The query for its name takes the number of one.
    static constexpr std::array ScheduleLines = {
        Obtained, Repaid, Balance, PeriodRate, InterestAccrued, InterestToPay, InterestRest};

    using TDescItem::TDescItem;

    LoanItemCreateStruct terms() const;
    void setTerms(const LoanItemCreateStruct &terms);

    bool IsNewAgreement() const;
    LoanKind kind() const;
    LendingBudget budget() const;
    bool isLongTerm() const { return has(LongTerm); }
    bool isForInvestments() const { return has(ForInvestments); }
    bool IsNationalCurrency() const { return m_unit.currency == Currency::Rouble; }
    QString GetScaledCurrencyName() const { return m_unit.caption(); }
    PeriodRange term() const; // of a debt of the start: the whole plan
    Fixed owed(int period) const { return owed(period, term()); } // at its end, also outside the term
    Fixed owed(int period, PeriodRange knownTerm) const; // for loops: finding the term takes time

    bool hasTypedRate() const { return !m_typedRates.empty(); }
    void RevertRate(); // to the agreed one, in all periods

    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed amount) override; // money to the kopeck
    bool CanStoreValue(int period, int code) const override;
    bool isTyped(int period, int column) const override;
    std::optional<Param> GetParam(int question, int index = 0, int code = 0) const override;
    bool IsDeleted() const override { return has(Removed); }
    void SetDeleted(bool deleted) override;
    bool IsStandard() const override { return false; }

    void evaluate(PeriodRange) override; // the whole schedule
    void CheckLoan(); // files a problem unless exactly the debt is repaid
    bool CanShiftByMonths() const { return IsNewAgreement(); } // a debt of the start has no dates
    void ShiftByMonths(int months);
    void CloneTo(TVyrItem &target) const override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    // Its bits are its own: they stayed in place when those of the economic rows moved.
    std::uint32_t oldFlags(std::uint32_t flags) const override { return flags; }

private:
    enum Flag : std::uint32_t {
        LongTerm = 0x1,
        ForInvestments = 0x2,
        Compound = 0x4,
        Manual = 0x8, // some rate or interest to pay was typed
        Removed = 0x10,
        RateTyped = 0x20,
        RegionalBudget = 0x100,
        LocalBudget = 0x200,
    };

    bool has(Flag flag) const { return (Flags() & flag) != 0; }
    void set(Flag flag, bool on) { SetFlags(on ? Flags() | flag : Flags() & ~flag); }
    LoanTerms scheduleTerms() const;
    LoanSeries storedSeries() const;
    void settleTyped(const LoanSeries &series);
    void checkAgreement();
    void checkOpeningDebt();

    QString m_creditor;
    AgreementTerm m_term;
    QDate m_interestStart;
    MoneyUnit m_unit;
    Fixed m_annualRate;
    TypedPeriods m_typedRates, m_typedInterest; // of an agreement
};

QString LoanRowCaptions(LoanKind kind, TLoanItem::LoanSeriesCode line);
void registerLoanItem();
