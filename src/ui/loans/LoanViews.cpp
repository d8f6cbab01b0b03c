#include "LoanViews.h"

#include "LeasingForms.h"
#include "LoanForms.h"

#include "model/names/Views.h"
#include "model/session/ViewKinds.h"

void registerLoanViews()
{
    RegisterViewClass<TfmLoansReturn>(View::OpeningLoans);
    RegisterViewClass<TfmLoanAggrements>(View::Loans);
    RegisterViewClass<TfmLeasings>(View::Leasing);
}
