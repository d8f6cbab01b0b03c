#pragma once

#include "tests/model/Books.h"

// A small enterprise in the quarters of 2004, and its whole file as an older version of the program wrote it.
struct OldEnterprise {
    static constexpr double Cash = 900, Revenue = 500, Overheads = 70, RefinancingRate = 3; // in every period
    static constexpr double Output = 10, Norm = 2, MaterialPrice = 3, LeasePayment = 40, Receipts = 600, TaxesPaid = 50;
    static constexpr double TransportTax = 6; // of plans
    static constexpr double Loan = 1000; // from the first period to the last
    static constexpr RowKey PaidTaxes{Family::Budget, 32, 4};

    int activity; // as files store it
    bool isFact;
    int version;

    static Fixed vatRate() { return Fixed::whole(18); } // per cent: that of 2004, which the oldest files have for all
    bool hasMaterial() const; // of which each product takes its norm
    double costs() const
    {
        return Overheads + (hasMaterial() ? Output * Norm * MaterialPrice : 0)
            + (isFact ? 0 : LeasePayment + TransportTax);
    }

    std::unique_ptr<Books> books() const; // entered today
    QByteArray file(const TProject &entered) const;
};

std::vector<OldEnterprise> oldEnterprises(int version); // one of each kind
std::string nameOf(const OldEnterprise &enterprise);
