#include "LeasingRows.h"

#include "LeasingItem.h"

#include "model/families/Family.h"

#include <set>

using namespace Qt::StringLiterals;

namespace {

// Shows another row of its agreement, and passes on what is entered.
class TSlaveLeasingItem final : public TCustomLeasingItem {
public:
    using TCustomLeasingItem::TCustomLeasingItem;

    QString GetName() const override { return master().GetName(); }
    Fixed GetData(int period, int code) const override { return master().GetData(period, code); }
    void SetData(int period, int code, Fixed amount) override { master().SetData(period, code, amount); }
    bool CanStoreValue(int period, int code) const override { return master().CanStoreValue(period, code); }

private:
    TCustomLeasingItem &master() const { return GetAgreement().GetAgreementRow(kind() - LeasingKind::MirrorOffset); }
};

// The agreement's payments with VAT, in its own unit: of the shown period that ends with a period, or of all so far.
class TCustomSlaveTotal final : public TCustomLeasingItem {
public:
    using TCustomLeasingItem::TCustomLeasingItem;

    Fixed GetData(int period, int) const override
    {
        if (kind() == LeasingKind::Totals)
            return {};
        return SumForDisplay(kind() == LeasingKind::GrandTotal ? 1 : period - variant()->GetLookUpRatio() + 1, period);
    }
    Kind GetValueKind(int) const override { return kind() == LeasingKind::Totals ? Kind::None : Kind::Money; }

private:
    Fixed SumForDisplay(int from, int to) const
    {
        const TLeasingItem &agreement = GetAgreement();
        return agreement.GetSum(TLeasingItem::WithVat, from, to).inUnits(agreement.unit().scale);
    }
};

constexpr ValueColumn leasingColumn[] = {{.code = 0, .column = 0, .money = Money::Own}};
// What period 0 of a payment holds is the agreement's to know.
constexpr ValueColumn paymentColumn[] = {{.code = 0, .column = 0, .money = Money::Own, .firstPeriod = 0}};

RowClass leasingClassOf(const LeasingKindInfo &info)
{
    if (info.kind == LeasingKind::Agreement)
        return {info.className, makeRow<TLeasingItem>, leasingColumn};
    switch (info.role) {
    case LeasingRole::Mirror: return {info.className, makeRow<TSlaveLeasingItem>, {}};
    case LeasingRole::Total: return {info.className, makeRow<TCustomSlaveTotal>, {}};
    default: break;
    }
    const bool isPayment = info.kind == LeasingKind::ToPay || info.kind == LeasingKind::VatToPay;
    return {info.className, makeRow<TCustomLeasingItem>, isPayment ? std::span(paymentColumn) : leasingColumn};
}

} // namespace

void registerLeasingRows()
{
    static const std::vector<RowClass> rowClasses = [] {
        std::vector<RowClass> all;
        std::ranges::transform(leasingKinds(), std::back_inserter(all), leasingClassOf);
        return all;
    }();
    registerRows(rowClasses);
}

// The tree

TLeasingItem &TCustomLeasingItem::GetAgreement() const
{
    const TVyrObject *row = this;
    while (row->Host() != GetFamily())
        row = row->Host();
    return dynamic_cast<TLeasingItem &>(const_cast<TVyrObject &>(*row));
}

std::vector<TCustomLeasingItem *> TCustomLeasingItem::ownRows() const
{
    std::vector<TCustomLeasingItem *> rows;
    for (const auto &child : children())
        rows.push_back(static_cast<TCustomLeasingItem *>(child.get()));
    return rows;
}

std::vector<TCustomLeasingItem *> TCustomLeasingItem::withRowsBelow() const
{
    std::vector<TCustomLeasingItem *> rows{const_cast<TCustomLeasingItem *>(this)};
    for (const TItemStub *branch : branches())
        std::ranges::copy(static_cast<const TCustomLeasingItem *>(branch)->withRowsBelow(), std::back_inserter(rows));
    return rows;
}

TCustomLeasingItem *TCustomLeasingItem::FindRowByKind(int wanted) const
{
    if (kind() == wanted)
        return const_cast<TCustomLeasingItem *>(this);
    for (const TItemStub *branch : branches()) {
        if (TCustomLeasingItem *found = static_cast<const TCustomLeasingItem *>(branch)->FindRowByKind(wanted))
            return found;
    }
    return nullptr;
}

bool TCustomLeasingItem::accepts(const TVyrObject &child) const
{
    return dynamic_cast<const TCustomLeasingItem *>(&child) && !dynamic_cast<const TLeasingItem *>(&child);
}

TCustomLeasingItem &TCustomLeasingItem::addRow(int rowKind)
{
    const LeasingKindInfo &described = leasingKind(rowKind);
    auto &row = static_cast<TCustomLeasingItem &>(CreateObjectByClassName(QLatin1StringView(described.className)));
    row.setId(ItemId::of(GetGroupNo(), rowKind));
    row.SetFlags(described.flags);
    row.SetName(QString::fromUtf16(described.caption));
    row.SetParent(this);
    return row;
}

// This also completes the agreements of old files, and drops from a damaged one what does not belong.
void TCustomLeasingItem::arrangeRows(const LeasingTerms &terms)
{
    const std::vector<int> wanted = leasingKindsBelow(kind(), terms);
    const bool holdsServices = kind() == LeasingKind::Services;
    std::set<int> present;
    for (TCustomLeasingItem *row : ownRows()) {
        const bool belongs = holdsServices ? row->isService() : std::ranges::count(wanted, row->kind()) > 0;
        if (!belongs || !row->isOfClass(row->info().className) || !present.insert(row->kind()).second)
            Remove(*row);
    }
    for (int rowKind : wanted) {
        if (!present.contains(rowKind))
            addRow(rowKind);
    }

    // The user orders the services; a file tells their order by numbers.
    const auto place = [&](const TCustomLeasingItem *row) -> std::ptrdiff_t {
        if (!holdsServices)
            return std::ranges::find(wanted, row->kind()) - wanted.begin();
        return row->parent() ? std::ranges::find(branches(), row) - branches().begin() : row->Order();
    };
    std::vector<TCustomLeasingItem *> rows = ownRows();
    std::ranges::stable_sort(rows, {}, place);
    for (TCustomLeasingItem *row : rows) {
        row->setId(ItemId::of(GetGroupNo(), row->kind()));
        row->SetFlags(row->info().flags);
        row->SetParent(nullptr);
        row->SetParent(this);
        row->arrangeRows(terms);
    }
}

// Values

Kind TCustomLeasingItem::GetValueKind(int) const
{
    return Flags() & LeasingFlag::Percent ? Kind::Percent : Kind::Money;
}

bool TCustomLeasingItem::isTyped(int period, int) const { return GetAgreement().isTypedIn(*this, period); }

bool TCustomLeasingItem::CanStoreValue(int period, int) const
{
    switch (info().role) {
    case LeasingRole::Entered: return GetAgreement().term().contains(period);
    case LeasingRole::EnteredOnce: return period == GetAgreement().term().from;
    default: return false;
    }
}

Fixed TCustomLeasingItem::GetData(int period, int code) const
{
    return period > 0 ? TDescItem::GetData(period, code) : Fixed();
}

void TCustomLeasingItem::SetData(int period, int code, Fixed amount)
{
    TDescItem::SetData(period, code, amount);
    if (variant()->followsEdits())
        GetAgreement().paymentTyped(kind(), period);
}

void TCustomLeasingItem::stored(int, int)
{
    if (kind() == LeasingKind::Norm)
        GetAgreement().setManualNorm(true);
}
