#include "TermsLines.h"

#include "PaymentTerms.h"

#include "model/families/Family.h"
#include "model/names/Families.h"
#include "model/names/Groups.h"
#include "model/statements/FinLocalItems.h"

namespace {

using LineIdents = std::array<int, 10>;

constexpr LineIdents productSalesLines = {1000, 1100, 1200, 1300, 1310, 1320, 2000, 3000, 3100, 3200};
constexpr LineIdents goodsSalesLines = {1050, 1150, 1250, 1350, 1360, 1370, 2050, 3050, 3400, 3500};
constexpr LineIdents serviceSalesLines = {1060, 1160, 1260, 1400, 1410, 1420, 2060, 3060, 3160, 3260};
constexpr LineIdents resourcePurchaseLines = {4000, 4100, 4200, 4210, 4220, 4300, 5000, 5100, 5200, 6000};
constexpr LineIdents goodsPurchaseLines = {4050, 4150, 4250, 4260, 4270, 4350, 5050, 5400, 5500, 6050};
constexpr LineIdents assetPurchaseLines = {7000, 7100, 7200, 7210, 7220, 7300, 8000, 8100, 8200, 9000};

std::array<TPrognosDef, 10> salesLines(const LineIdents &ident)
{
    return {{{ident[0], Term::Whole}, {ident[1], Term::AtOnce}, {ident[2], Term::AgainstAdvance}, {ident[3]},
        {ident[4], Term::ShortDebt}, {ident[5], Term::LongDebt}, {ident[6], Term::Advance, false}, {ident[7]},
        {ident[8], Term::ShortRepayment}, {ident[9], Term::LongRepayment}}};
}

std::array<TPrognosDef, 10> purchaseLines(const LineIdents &ident)
{
    return {{{ident[0], Term::Whole}, {ident[1], Term::AtOnce}, {ident[2]}, {ident[3], Term::AgainstAdvance},
        {ident[4], Term::AgainstLongAdvance}, {ident[5], Term::LongDebt}, {ident[6]}, {ident[7], Term::Advance, false},
        {ident[8], Term::LongAdvance, false}, {ident[9], Term::LongRepayment}}};
}

} // namespace

TVyrItem &TPrognosDef::row(const TVyrObject &asker) const
{
    return requireRow(asker, {Family::PlannedPayments, StatementGroup::PlannedPayments, ident});
}

QString TPrognosDef::caption(const TVyrObject &asker) const
{
    const QString name = row(asker).GetName();
    return term == Term::Whole ? name + u':' : name;
}

int TPrognosDef::level(const TVyrObject &asker) const
{
    return dynamic_cast<const TFinLocalOutItem &>(row(asker)).GetRowLevel();
}

std::array<TPrognosDef, 10> termsLines(int partnerGroup, int activity)
{
    const bool trades = activity == Activity::Trade;
    const bool produces = activity == Activity::Production || activity == Activity::Agriculture;
    if (partnerGroup == RowGroup::Customers)
        return salesLines(produces ? productSalesLines : trades ? goodsSalesLines : serviceSalesLines);
    if (partnerGroup == RowGroup::Suppliers)
        return purchaseLines(trades ? goodsPurchaseLines : resourcePurchaseLines);
    return purchaseLines(assetPurchaseLines);
}
