#include "PartnersFamily.h"
#include "TermsLines.h"

#include "model/economy/EcoCode.h"
#include "model/names/TaxRows.h"

// What older files of production and trade held in place of today's payment terms.

namespace {

bool isShare(const TPrognosDef &line) { return line.term && std::ranges::count(Term::Shares, *line.term) > 0; }

// There were no counterparties yet: the planned payments held the shares, advances and repayments of all.
// The last two were sums of money; repayments in per cent came much later. Where nobody had entered any share, for
// lack of such purchases, all is paid at once, as in a new plan.
void TakeOldPrognosis(TPartnerItem &others)
{
    const auto lines = termsLines(others.GetGroupNo(), others.variant()->GetEntType());
    for (int period = 1; period <= others.lastPeriod(); ++period) {
        const auto planned = [&](const TPrognosDef &line) { return line.row(others).GetData(period, 0); };
        const bool hasShares = std::ranges::any_of(
            lines, [&](const TPrognosDef &line) { return isShare(line) && planned(line) != Fixed(); });
        for (const TPrognosDef &line : lines) {
            if (isShare(line) && hasShares)
                others.SetData(period, TermsCode::share(*line.term), planned(line));
            else if (line.term && *line.term != Term::Whole && !isShare(line))
                others.SetData(period, TermsCode::amount(*line.term), planned(line));
        }
    }
}

// Advances and repayments were entered with their VAT.
void SplitOldVAT(TVyrItem &terms)
{
    const TVyrItem *tax = terms.variant()->findRow(TaxRow::Vat);
    const Fixed withVat = Fixed::whole(1) + (tax ? tax->GetData(1, EcoCode::RateFraction) : Fixed());
    for (int period = 1; period <= terms.lastPeriod(); ++period) {
        for (Term::Index term : Term::Payments) {
            const Fixed gross = terms.GetData(period, TermsCode::amount(term)), net = gross / withVat;
            if (gross == Fixed())
                continue;
            terms.SetData(period, TermsCode::amount(term), net);
            terms.SetData(period, TermsCode::vat(term), gross - net);
            terms.SetData(period, TermsCode::computedVat(term), gross - net);
        }
    }
}

} // namespace

void TPartnersFamily::convertOldTerms()
{
    const int activity = variant()->GetEntType();
    if (!isFromBefore(PartnerFormat::Vat) || (activity != Activity::Production && activity != Activity::Trade))
        return;
    for (int group : {RowGroup::Customers, RowGroup::Suppliers, RowGroup::AssetSuppliers}) {
        for (TVyrItem *row : total(group).branches()) {
            auto &terms = static_cast<TPartnerItem &>(*row);
            if (isFromBefore(PartnerFormat::Counterparties) && terms.partnerId() == TPartnerRecord::OthersID)
                TakeOldPrognosis(terms);
            SplitOldVAT(terms);
        }
    }
}
