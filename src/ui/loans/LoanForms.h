#pragma once

#include "PrimLoansForms.h"

#include "model/loans/LoansFamily.h"

class TNumInp;

// What the two windows of loans share: they list one half of the family each.
class LoansForm : public TfmPrimaryLoans {
public:
    using TfmPrimaryLoans::TfmPrimaryLoans;

protected:
    virtual bool showsNewAgreements() const = 0;
    virtual std::vector<RowRule> linesOf(LoanKind kind) const = 0; // the captions and codes of a schedule

    TLoansFamily &family() const;
    TLoanItem *currentLoan() const { return static_cast<TLoanItem *>(currentAgreement()); }
    LoanItemCreateStruct proposedTerms() const;
    void setTerms(TLoanItem &loan, const LoanItemCreateStruct &terms);
    void addTerm(Fields &fields, const QString &label, std::function<QString(const LoanItemCreateStruct &)> text);

    std::vector<TVyrItem *> agreements() const override;
    TableSpec schedule(TVyrItem &agreement) const override;
    TableSpec blankSchedule() const override;
    void completePrintout(Printout &printout, const TVyrItem &agreement, ExportTarget target) const override;
};

// The agreements that are concluded within the plan.
class TfmLoanAggrements final : public LoansForm {
public:
    using LoansForm::LoansForm;

    void go(GridStep step) override; // the first and the last period are those of the term

protected:
    bool showsNewAgreements() const override { return true; }
    std::vector<RowRule> linesOf(LoanKind kind) const override;
    Wording wording() const override;
    TableSpec schedule(TVyrItem &agreement) const override;
    TableSpec printedSchedule(TVyrItem &agreement) const override;
    void addDescription() override;
    void AddAgreement() override;
    void EditAgreement(TVyrItem &agreement) override;

private:
    void RevertRate();
};

// The debts of the plan's start, and how they are repaid.
class TfmLoansReturn final : public LoansForm {
public:
    using LoansForm::LoansForm;
    ~TfmLoansReturn() override;

    bool CommitEdit() override;
    void DiscardEdit() override;

protected:
    bool showsNewAgreements() const override { return false; }
    std::vector<RowRule> linesOf(LoanKind kind) const override;
    Wording wording() const override;
    void addDescription() override;
    void AddAgreement() override;
    void EditAgreement(TVyrItem &agreement) override;
    void described() override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void showDebt();
    void storeDebt();

    TNumInp *m_debt = nullptr;
    QLabel *m_debtLabel = nullptr;
    std::optional<Fixed> m_typedDebt; // not stored yet
};
