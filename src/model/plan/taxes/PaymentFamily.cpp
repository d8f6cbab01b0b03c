#include "PaymentFamily.h"

#include "PaymentItems.h"
#include "TaxCodes.h"

#include "model/names/Groups.h"
#include "model/names/TaxRows.h"
#include "model/variant/Project.h"

namespace {

char repaidInMoneyOption(PaymentKind kind)
{
    return kind == PaymentKind::Wages ? Option::WagesRepaidInMoney : Option::TaxesRepaidInMoney;
}

PaymentKind paymentKindOf(const TVyrItem &row)
{
    return row.HasEcoFlag(EcoFlag::Staff) ? PaymentKind::Wages : PaymentKind::Taxes;
}

// As the window of taxes lists them: those in the costs first, wages and the tax on them last.
std::tuple<int, int, int> paymentPlace(const TVyrObject &child)
{
    const auto &row = static_cast<const TVyrItem &>(child);
    const int group = row.GetGroupNo();
    const int block = group == RowGroup::Overheads ? RowGroup::Costs : group == RowGroup::Auxiliary ? INT_MAX : group;
    return {block, row.Order(), row.GetIdentNo()};
}

} // namespace

void TPaymentFamily::sortByGroup()
{
    Sort([](const TVyrObject &a, const TVyrObject &b) { return paymentPlace(a) < paymentPlace(b); });
}

bool TPaymentFamily::IsItemApplicable(const TVyrItem &row) const
{
    const TFamily *const taxes = variant()->family(Family::globalOf(Family::Taxes));
    const TVyrItem *const tax = taxes && row.HasEcoFlag(EcoFlag::Tax) ? taxes->FindItem(row.id()) : nullptr;
    return !tax || TFamily::IsItemApplicable(*tax);
}

void TPaymentFamily::CloneTo(TFamily &target) const
{
    TFamily::CloneTo(target);
    target.followTaxRegime();
}

void TPaymentFamily::LoadTailFromStream(TagReader &reader)
{
    TFamily::LoadTailFromStream(reader);
    followTaxRegime();
}

void TPaymentFamily::Parse()
{
    const UpdateLock lock(*this);
    if (!FindItem(PaymentRow::Wages)) {
        const int costs = variant()->GetEntType() == Activity::Trade ? Family::TradeCosts : Family::Costs;
        addRow(TSalaryPaymentItem::ClassName,
            {.id = PaymentRow::Wages, .order = 1, .flags = EcoSet{EcoFlag::Staff}, .source = ImportKey{costs}});
    }
    for (TVyrItem *row : rows()) {
        const auto *ofTax = dynamic_cast<const TTaxPaymentItem *>(row);
        if (ofTax && !ofTax->source()) // its tax is gone
            Remove(*row);
        else
            row->Init();
    }
    sortByGroup();
}

void TPaymentFamily::Evaluate(int from, int to)
{
    if (from == 0)
        sortByGroup();
    // The funds follow the terms of all contributions, so they come last.
    std::vector<TVyrItem *> ordered = rows();
    std::stable_partition(
        ordered.begin(), ordered.end(), [](const TVyrItem *row) { return !isFundContribution(row->id()); });
    for (TVyrItem *row : ordered)
        row->evaluate({from, to});
}

bool TPaymentFamily::IsPercentMode(PaymentKind kind) const { return !variant()->hasOption(repaidInMoneyOption(kind)); }

void TPaymentFamily::SetPercentMode(PaymentKind kind, bool on)
{
    if (on == IsPercentMode(kind))
        return;
    auto &project = dynamic_cast<TProject &>(*variant());
    project.setOption(repaidInMoneyOption(kind), !on);
    project.SetDataChanged(true);
}

void TPaymentFamily::AutoPrognose(PaymentKind kind)
{
    dynamic_cast<TProject &>(*variant()).command([&] {
        SetPercentMode(kind, true);
        for (TVyrItem *row : rows()) {
            if (auto *terms = dynamic_cast<TPaymentItem *>(row); terms && paymentKindOf(*row) == kind)
                terms->FillTemplate();
        }
    });
}

bool TPaymentFamily::handle(VmMessage &message)
{
    const int *kind = std::get_if<int>(&message.arg);
    if (message.id != Vm::AutoPrognose || !kind)
        return false;
    AutoPrognose(PaymentKind(*kind));
    return true;
}
