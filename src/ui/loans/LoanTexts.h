#pragma once

#include "model/loans/LoanItem.h"
#include "printout/Printout.h"
#include "ui/views/PrimaryForm.h"

// The words for a kind of loan, in the forms that its windows and exports need.
struct LoanWords {
    QString name, plural; // "Кредит", "Кредиты"
    QString inDocuments; // "кредит"
    QString debt, interest; // captions for a debt of the plan's start
};
const LoanWords &loanWords(LoanKind kind);

std::vector<PrintField> printedTerms(const TLoanItem &loan, ExportTarget target);
