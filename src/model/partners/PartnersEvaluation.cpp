#include "CustomerItem.h"
#include "PartnerItem.h"
#include "PartnersFamily.h"
#include "TermsLines.h"

#include "model/economy/OtherCurrency.h"
#include "model/names/RevenueRows.h"

void TPartnersFamily::Evaluate(int from, int to)
{
    const PeriodRange periods{std::max(from, 1), to};
    for (int group : {RowGroup::Customers, RowGroup::Suppliers, RowGroup::AssetSuppliers}) {
        total(group).evaluate(periods);
        PassToBalanceData(total(group), periods);
    }
    SplitRevenueByVAT(periods);
    checkPayments();
    if (from == 0)
        checkCurrencies();
}

void TPartnersFamily::checkCurrencies()
{
    const int own = variant()->GetCurrencyID();
    for (TVyrItem *row : rows()) {
        const auto *partner = dynamic_cast<const TPartnerItem *>(row);
        if (!partner)
            continue;
        const auto isOther = [own](const TCustomerItem *linked) { return linked->moneyUnit().currency != own; };
        const auto other = std::ranges::find_if(partner->linkedRows(), isOther);
        checkCurrency(*row, other == partner->linkedRows().end() ? own : (*other)->moneyUnit().currency);
    }
}

void TPartnersFamily::PassToBalanceData(const TSumPartnerItem &sums, PeriodRange periods)
{
    for (const TPrognosDef &line : termsLines(sums.GetGroupNo(), variant()->GetEntType())) {
        if (!line.term)
            continue;
        TVyrItem &target = line.row(*this);
        for (int period : periods)
            target.SetData(period, 0, sums.GetData(period, TermsCode::amount(*line.term)));
    }
}

// The revenue that bears VAT is what is left after exports and sales at a rate of 0.
void TPartnersFamily::SplitRevenueByVAT(PeriodRange periods)
{
    TVyrItem *const taxed = FindItem(PartnerRow::RevenueWithVat);
    const TVyrItem *const revenue =
        variant()->findRow(variant()->GetEntType() == Activity::Trade ? GoodsRow::Total : RevenueRow::Total);
    if (!taxed || !revenue)
        return;
    std::vector<const TVyrItem *> exports, exempt;
    for (const TVyrItem *row : total(RowGroup::Customers).branches()) {
        const auto &customer = static_cast<const TPartnerItem &>(*row);
        if (customer.isForeign()) {
            exports.push_back(row);
            continue;
        }
        std::ranges::copy_if(customer.tradedRows(), std::back_inserter(exempt),
            [](const TCustomerItem *sale) { return sale->OwnersVATRate() == Fixed(); });
    }
    const auto sum = [](const std::vector<const TVyrItem *> &rows, int period) {
        Fixed amount;
        for (const TVyrItem *row : rows)
            amount += row->GetData(period, 0);
        return amount;
    };
    for (int period : periods) {
        const Fixed exported = sum(exports, period), free = sum(exempt, period);
        taxed->SetData(period, 0, revenue->GetData(period, 0) - exported - free);
        FindItem(PartnerRow::ExportRevenue)->SetData(period, 0, exported);
        FindItem(PartnerRow::VatFreeRevenue)->SetData(period, 0, free);
    }
}
