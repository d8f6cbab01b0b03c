#include "LeasingFamily.h"

#include "model/economy/ChildSums.h"
#include "model/economy/OtherCurrency.h"
#include "model/names/CostRows.h"
#include "model/names/EcoFlag.h"
#include "model/names/LoanRows.h"
#include "model/objects/ClassRegistry.h"
#include "model/rows/ItemSums.h"

using namespace Qt::StringLiterals;

namespace {

constexpr const char *RootLeasingClass = "TRootLeasingItem";

constexpr ValueColumn rootLeasingColumns[] = {
    {.code = LeasingRootValue::Payments, .column = LeasingRootValue::Payments, .entered = false, .stored = false},
    {.code = LeasingRootValue::Vat, .column = LeasingRootValue::Vat, .entered = false, .stored = false},
};

constexpr struct {
    RowKey row;
    const char *className;
    LeasingKind::Number addend;
} leasingTotals[] = {
    {LeasingRow::TotalWithVat, "TRootTotalWithNDS", LeasingKind::TotalWithVat},
    {LeasingRow::GrandTotal, "TRootGrandTotal", LeasingKind::GrandTotal},
};

} // namespace

Fixed TRootLeasingTotal::GetData(int period, int) const
{
    const TVyrItem &root = *GetFamily()->FindItem(LeasingRow::Root);
    const int from = id() == LeasingRow::GrandTotal.id() ? 1 : period - variant()->GetLookUpRatio() + 1;
    return GetWeightedSum(root, LeasingRootValue::Payments, from, period)
        + GetWeightedSum(root, LeasingRootValue::Vat, from, period);
}

void registerLeasing()
{
    static constexpr RowClass rootClasses[] = {
        {RootLeasingClass, makeRow<TDescItem>, rootLeasingColumns},
        {leasingTotals[0].className, makeRow<TRootLeasingTotal>, {}},
        {leasingTotals[1].className, makeRow<TRootLeasingTotal>, {}},
    };
    registerRows(rootClasses);
    registerLeasingRows();
    ClassRegistry::add<TLeasingFamily>();
}

TLeasingFamily::TLeasingFamily() : TTreeFamily(Family::Leasing) { }

// Agreements

std::vector<TLeasingItem *> TLeasingFamily::agreements() const
{
    std::vector<TLeasingItem *> found;
    for (TVyrItem *row : rows())
        found.push_back(static_cast<TLeasingItem *>(row));
    return found;
}

int TLeasingFamily::lastGroup() const
{
    int last = 0;
    for (const TVyrItem *row : rows())
        last = std::max(last, row->GetGroupNo());
    return last;
}

TLeasingItem &TLeasingFamily::addEmptyAgreement()
{
    const QLatin1StringView name(leasingKind(LeasingKind::Agreement).className);
    return static_cast<TLeasingItem &>(CreateObjectByClassName(name));
}

TLeasingItem &TLeasingFamily::addAgreement(const LeasingItemCreateStruct &terms)
{
    TLeasingItem &agreement = addEmptyAgreement();
    agreement.setId(ItemId::of(lastGroup() + 1, LeasingKind::Agreement));
    agreement.setTerms(terms);
    return agreement;
}

TVyrItem *TLeasingFamily::FindItem(ItemId id) const
{
    if (id.group == 0)
        return TTreeFamily::FindItem(id);
    const TVyrItem *agreement = TTreeFamily::FindItem(ItemId::of(id.group, LeasingKind::Agreement));
    return agreement ? static_cast<const TLeasingItem *>(agreement)->FindRowByKind(id.ident) : nullptr;
}

// Evaluation

void TLeasingFamily::Parse()
{
    ensureRow({.className = RootLeasingClass, .id = LeasingRow::Root, .listed = false});
    for (const auto &total : leasingTotals) {
        const char16_t *name = leasingKind(total.addend).caption;
        ensureRow({.className = total.className, .id = total.row, .name = name, .listed = false})
            ->SetFlags(LeasingFlag::Computed);
    }
}

void TLeasingFamily::Evaluate(int from, int to)
{
    warnings.Clear();
    for (TLeasingItem *agreement : agreements()) {
        agreement->evaluate({from, to});
        agreement->checkPayments();
        checkCurrency(*agreement, agreement->unit().currency);
    }
    EvaluateFamilyRoot();
    linkTotals();
    passToCosts();
}

void TLeasingFamily::EvaluateFamilyRoot()
{
    TVyrItem &root = *FindItem(LeasingRow::Root);
    const auto addUp = [&](LeasingKind::Number kind, LeasingRootValue::Code code) {
        ColumnSum sum({1, root.lastPeriod()});
        for (const TLeasingItem *agreement : agreements())
            sum.add(agreement->GetAgreementRow(kind), 0);
        sum.storeIn(root, code);
    };
    addUp(LeasingKind::ToPay, LeasingRootValue::Payments);
    addUp(LeasingKind::VatToPay, LeasingRootValue::Vat);
}

void TLeasingFamily::linkTotals()
{
    for (const auto &total : leasingTotals) {
        TVyrItem &row = *FindItem(total.row);
        row.giveBackAddends();
        for (const TLeasingItem *agreement : agreements())
            row.borrow(agreement->GetAgreementRow(total.addend));
    }
}

// The costs bear the payments without VAT, and list their row only while there are any.
void TLeasingFamily::passToCosts()
{
    TVyrItem *const cost = variant()->findRow(CostRow::Leasing);
    if (!cost)
        return;
    const TVyrItem &root = *FindItem(LeasingRow::Root);
    bool empty = true;
    for (int period : PeriodRange{1, root.lastPeriod()}) {
        const Fixed payments = root.value(period, LeasingRootValue::Payments);
        cost->SetData(period, 0, payments);
        empty = empty && payments == Fixed();
    }
    if (cost->IsDeleted() == empty)
        return;
    cost->SetEcoFlags({EcoFlag::Deleted}, empty);
    variant()->rowChanged(root, 0); // the costs bind their rows anew
    variant()->familyReshaped(cost->GetFamily()->GetFamilyNo());
}

// Other variants and files

void TLeasingFamily::CloneTo(TFamily &target) const
{
    auto &copy = dynamic_cast<TLeasingFamily &>(target);
    copy.Clear();
    copy.currentGroup = currentGroup;
    for (const TLeasingItem *agreement : agreements()) {
        if (agreement->terms().term.overlaps(copy.variant()->periods()))
            agreement->CloneTo(copy.addEmptyAgreement());
    }
}

void TLeasingFamily::ShiftByMonths(int months)
{
    for (TLeasingItem *agreement : agreements())
        agreement->ShiftByMonths(months);
}

// Files hold the two totals among the agreements. Parse makes them anew.
void TLeasingFamily::LoadTailFromStream(TagReader &reader)
{
    TTreeFamily::LoadTailFromStream(reader);
    for (TVyrItem *row : rows()) {
        if (!dynamic_cast<TLeasingItem *>(row) || row->IsDeleted())
            Remove(*row);
    }
}

void TLeasingFamily::SaveTailToStream(TagWriter &writer) const
{
    std::vector<TVyrItem *> written;
    for (const auto &total : leasingTotals) {
        if (TVyrItem *row = FindItem(total.row))
            written.push_back(row);
    }
    std::ranges::copy(rows(), std::back_inserter(written));
    writer.WriteInteger(int(written.size()) + 1); // the root counts, though it is not written
    writer.WriteListBegin();
    for (TVyrItem *row : written) {
        writer.WriteString(row->className());
        row->SaveToStream(writer);
    }
    writer.WriteListEnd();
}
