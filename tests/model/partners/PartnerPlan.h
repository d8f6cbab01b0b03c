#pragma once

#include "tests/model/TestPlan.h"

#include "model/families/TreeFamily.h"
#include "model/partners/CustomerRows.h"
#include "model/partners/PartnerLinks.h"
#include "model/partners/PartnersFamily.h"
#include "model/partners/SupplierRows.h"

// Something that is sold or bought, and nothing else. It can have rows of any class of customers or suppliers.
class TradedItem final : public TCustomEcoItem, public PartnerOwner {
public:
    static constexpr RowClass Class = {"TradedItem", nullptr, ecoColumns};

    TradedItem(const char *rowClass, int vatPercent) :
        TCustomEcoItem(Class), links(*this, rowClass), vatRate(Fixed::whole(vatPercent))
    {
    }
    TPartnerLinksObject *GetPartnerLinks(int) override { return &links; }
    Fixed partnerVatRate() const override { return vatRate; }
    bool partnersBearExcise() const override { return excisable; }
    TCustomerItem &row(int index = 0) const { return *links.rows()[std::size_t(index)]; }
    void setExcisable(bool on)
    {
        excisable = on;
        links.PassExcise();
    }

    TPartnerLinksObject links;
    Fixed vatRate;
    bool excisable = false;
};

// Holds such items in a plan of production, where the number of the goods is free.
class TradedFamily final : public TTreeFamily {
public:
    TradedFamily() : TTreeFamily(Family::Goods) { }
    const char *className() const override { return "TradedFamily"; }
    void Evaluate(int, int) override { }
};

inline TradedItem &addTraded(
    TProject &plan, const char *rowClass, int vatPercent, const QString &name = QStringLiteral("Сталь"))
{
    TradedItem *item = nullptr;
    plan.command([&] {
        TFamily *family = plan.family(Family::Goods);
        if (!family)
            family = &plan.add(makeOwned<TradedFamily>());
        item = &family->add(makeOwned<TradedItem>(rowClass, vatPercent));
        item->CreateParam({.id = family->NextIdentNo(RowGroup::Revenue), .name = name});
        item->links.ensureRows();
    });
    return *item;
}

inline TradedItem &addSold(TProject &plan, int vatPercent)
{
    return addTraded(plan, "TProductCustomerItem", vatPercent);
}
inline TradedItem &addBought(TProject &plan, int vatPercent)
{
    return addTraded(plan, "TMatResSupplierItem", vatPercent);
}

inline TPartnerItem &addPartner(TProject &plan, int id, int role, const QString &name = QStringLiteral("Север"))
{
    TPartnersFamily &partners = TPartnersFamily::of(plan);
    plan.command([&] { partners.AddPartnerRecord({.ID = id, .Name = name, .Status = std::uint16_t(1 << role)}); });
    return *partners.FindPartnerRow(id, role);
}

inline TPartnerItem &otherPartners(const TProject &plan, int role = TPartnerRecord::Buyer)
{
    return *TPartnersFamily::of(plan).FindPartnerRow(TPartnerRecord::OthersID, role);
}

// The four shares of one period, in per cent.
inline void enterShares(TProject &plan, TPartnerItem &terms, int period, const Numbers &percents)
{
    plan.command([&] {
        for (Term::Index term : Term::Shares)
            terms.SetData(period, TermsCode::percent(term), number(percents.at(std::size_t(term - 1))));
    });
}

// Numbers and periods.
inline std::vector<std::pair<int, int>> problemsIn(const TErrorList &list)
{
    std::vector<std::pair<int, int>> found;
    for (const TErrorItem &problem : list)
        found.emplace_back(problem.MessageID, problem.DateIndex);
    std::ranges::sort(found);
    return found;
}
using Problems = std::vector<std::pair<int, int>>;
