#include "CustomerItem.h"

#include "PartnerItem.h"
#include "PartnerLinks.h"

#include "base/text/ItemFlags.h"
#include "model/families/Family.h"
#include "model/names/EcoFlag.h"
#include "model/rows/Triple.h"

#include <cmath>

namespace {

// VAT is charged on the price with its excise. Exports are exempt, and imports pay both at the customs.
Turnover turnoverOf(Fixed amount, Fixed excise, bool isForeign, Fixed vatRate)
{
    const Fixed vatBase = isForeign ? Fixed() : amount + excise;
    return {amount, excise, vatBase, vatBase * vatRate};
}

} // namespace

int TCustomerItem::partnerRole(const TVyrItem &) const
{
    switch (PartnerGroup()) {
    case RowGroup::Customers: return TPartnerRecord::Buyer;
    case RowGroup::Suppliers: return TPartnerRecord::ResourceSupplier;
    default: return TPartnerRecord::AssetSupplier;
    }
}

TVyrItem *TCustomerItem::owner() const { return m_links ? &m_links->owner() : nullptr; }

std::optional<int> TCustomerItem::partnerId() const
{
    return m_partner ? std::optional(m_partner->partnerId()) : std::nullopt;
}

int TCustomerItem::LinkGroupIndex() const { return m_partner ? m_partner->role() : int(TPartnerRecord::Buyer); }

bool TCustomerItem::isTraded() const { return PartnerGroup() != RowGroup::Debts && owner() && !owner()->IsDeleted(); }

QString TCustomerItem::GetName() const { return m_partner ? m_partner->GetName() : QString(); }

bool TCustomerItem::IsStandard() const { return partnerId() == TPartnerRecord::OthersID; }

EcoSet TCustomerItem::newRowFlags() const
{
    const bool isTurnover = PartnerGroup() == RowGroup::Customers || PartnerGroup() == RowGroup::Suppliers;
    return isTurnover ? EcoSet{EcoFlag::CommonUnit, EcoFlag::Derived} : EcoSet{EcoFlag::Derived};
}

void TCustomerItem::joined()
{
    TCustomEcoItem::joined();
    if (variant())
        m_moneyUnit = variantsUnit();
}

void TCustomerItem::hangUnder(TVyrItem &newOwner)
{
    TPartnerLinksObject *list = partnerLinksOf(newOwner, PartnerGroup());
    if (!list || !isOfClass(list->m_rowClass)) // only a damaged file brings such a row
        throw EReadError();
    enter(list);
}

void TCustomerItem::enter(TPartnerLinksObject *list)
{
    if (list == m_links)
        return;
    if (m_links)
        std::erase(m_links->m_rows, this);
    m_links = list;
    if (list) {
        list->m_rows.push_back(this);
        setId(partnerRowId(PartnerGroup(), *owner(), GetIdentNo()));
        setParentId(owner()->id());
    }
    reshaped();
}

void TCustomerItem::Init()
{
    if (!m_links)
        return;
    AttachToMaster();
    if (!variant()->GetInUse() && isTraded() && m_partner->isForeign())
        takeForeignMark(true);
}

// A row whose counterparty is missing goes to the other counterparties, so that the variant still opens.
void TCustomerItem::AttachToMaster()
{
    auto *found = dynamic_cast<TPartnerItem *>(variant()->findRow({Family::Partners, PartnerGroup(), GetIdentNo()}));
    const int role = partnerRole(*owner());
    if (!found || (PartnerGroup() != RowGroup::Debts && found->role() != role)) {
        TVyrItem &others = requireRow(*this, {Family::Partners, PartnerGroup(), othersIdent(role)});
        found = &dynamic_cast<TPartnerItem &>(others);
    }
    SetPartnerLink(found);
}

void TCustomerItem::SetPartnerLink(TPartnerItem *newPartner)
{
    if (newPartner == m_partner)
        return;
    if (m_partner)
        m_partner->unlink(*this);
    m_partner = newPartner;
    if (m_partner) {
        m_partner->link(*this);
        setId(ItemId::of(GetGroupNo(), m_partner->GetIdentNo()));
    }
}

void TCustomerItem::takeLeave()
{
    SetPartnerLink(nullptr);
    enter(nullptr);
    TCustomEcoItem::takeLeave();
}

void TCustomerItem::setForeign(bool foreign)
{
    if (m_partner)
        m_partner->setForeign(foreign);
    takeForeignMark(foreign);
}

void TCustomerItem::takeForeignMark(bool foreign)
{
    if (foreign == isForeign())
        return;
    m_marks ^= PartnerMark::foreign(PartnerGroup());
    if (foreign)
        reshaped();
    else
        marksChanged();
}

// Duties and excise that apply no more are cleared, so that they don't come back unnoticed.
void TCustomerItem::marksChanged()
{
    const auto columns = rowClass().columns;
    const UpdateLock lock(*this);
    for (const ValueColumn &column : columns) {
        const auto usesColumn = [&](const ValueColumn &other) {
            return other.column == column.column && applies(other.code);
        };
        if (variant()->GetInUse() || std::ranges::any_of(columns, usesColumn))
            continue;
        for (int period = 1; period <= lastPeriod(); ++period)
            store(period, column.column, Fixed());
    }
    reshaped();
}

bool TCustomerItem::HasExcise() const
{
    return (m_marks & PartnerMark::Excise) != 0 || (m_links && m_links->terms().partnersBearExcise());
}

void TCustomerItem::setMoneyUnit(const MoneyUnit &unit)
{
    if (std::exchange(m_moneyUnit, unit) != unit)
        reshaped();
}

void TCustomerItem::ChangeCurrency(int from, int to)
{
    const Fixed rate = Fixed::fromReal(Currency::rate(from, to)).value_or(Fixed());
    const UpdateLock lock(*this);
    for (const ValueColumn &column : rowClass().columns) {
        for (int period = column.firstPeriod; column.money == Money::Own && period <= lastPeriod(); ++period)
            store(period, column.column, value(period, column.column) * rate);
    }
}

Fixed TCustomerItem::OwnersVATRate() const
{
    return m_links ? m_links->terms().partnerVatRate() / Fixed::whole(100) : Fixed();
}

Turnover TCustomerItem::turnover(int period) const
{
    return turnoverOf(amount(period), paysExcise() ? excise(period) : Fixed(), isForeign(), OwnersVATRate());
}

bool TCustomerItem::hasTurnover() const
{
    const bool bearsExcise = paysExcise();
    for (int period = 1; period <= lastPeriod(); ++period) {
        if (amount(period) != Fixed() || (bearsExcise && excise(period) != Fixed()))
            return true;
    }
    return false;
}

void TCustomerItem::addTurnovers(std::span<Turnover> sums, PeriodRange periods) const
{
    addTurnoversOf(values(SumColumn), sums, periods);
}

void TCustomerItem::addTurnoversOf(std::span<const Fixed> amounts, std::span<Turnover> sums, PeriodRange periods) const
{
    const Fixed vatRate = OwnersVATRate();
    const auto addAll = [&](auto turnoverIn) {
        for (int period : periods)
            sums[std::size_t(period)] += turnoverIn(period, amounts[std::size_t(period)]);
    };
    if (paysExcise())
        addAll([&](int period, Fixed amount) { return turnoverOf(amount, excise(period), false, vatRate); });
    else if (isForeign())
        addAll([&](int, Fixed amount) { return turnoverOf(amount, {}, true, vatRate); });
    else
        addAll([&](int, Fixed amount) { return turnoverOf(amount, {}, false, vatRate); });
}

Fixed TCustomerItem::GetData(int period, int code) const
{
    if (const ValueColumn *column = columnOf(code))
        return period >= column->firstPeriod && period <= lastPeriod() && applies(code) ? value(period, column->column)
                                                                                        : Fixed();
    if (!isPlanned(period))
        return {};
    switch (code) {
    case LinkCode::Amount: return amount(period);
    case LinkCode::Vat: return turnover(period).vat;
    case LinkCode::VatBase: return turnover(period).vatBase;
    default: return TVyrItem::GetData(period, code);
    }
}

Kind TCustomerItem::GetValueKind(int code) const
{
    constexpr int ShownCodes = 200; // a value of the periods that are shown as one has its code plus this
    const ValueColumn *column = columnOf(code >= ShownCodes ? code - ShownCodes : code);
    return column ? column->kind : Kind::Money;
}

bool TCustomerItem::CanStoreValue(int period, int code) const
{
    return TVyrItem::CanStoreValue(period, code) && applies(code);
}

bool TCustomerItem::hasQuantity() const
{
    const ValueColumn *column = rowClass().column(QuantityColumn);
    return column && column->role == Role::Quantity;
}

bool TCustomerItem::hasEntries() const
{
    return std::ranges::any_of(rowClass().columns, [this](const ValueColumn &column) {
        bool isFilled = false;
        for (int period = column.firstPeriod; period <= lastPeriod(); ++period)
            isFilled |= value(period, column.column) != Fixed();
        return isFilled && column.entered && column.role != Role::Price;
    });
}

// What is bought follows from the needs and the stocks, so an edit of its sum or price never changes the quantity.
void TCustomerItem::stored(int period, int column)
{
    if (column > PriceColumn || !hasQuantity())
        return;
    constexpr Role roles[] = {Role::Sum, Role::Quantity, Role::Price};
    const bool quantityFixed = PartnerGroup() != RowGroup::Customers || IsQuantityFixed();
    const Role computed = m_links && m_links->terms().isKeptInMoney() ? Role::Price : activeFactor();
    const Triple solved =
        solveTriple({value(period, SumColumn), value(period, QuantityColumn), value(period, PriceColumn)},
            roles[column], computed, quantityFixed);
    store(period, SumColumn, solved.sum);
    store(period, QuantityColumn, solved.quantity);
    store(period, PriceColumn, solved.price);
}

void TCustomerItem::changeUnit(double factor)
{
    if (!hasQuantity() || !(factor > 0))
        return;
    const UpdateLock lock(*this);
    for (int period = 1; period <= lastPeriod(); ++period) {
        const Fixed quantity = Fixed::nearest(static_cast<long double>(value(period, QuantityColumn).raw()) * factor);
        store(period, QuantityColumn, quantity);
        store(period, PriceColumn,
            quantity != Fixed() ? value(period, SumColumn) / quantity : value(period, PriceColumn).inUnits(factor));
    }
}

// So that what is moved between the two keeps its price.
void TCustomerItem::takePrices(const TCustomerItem &other)
{
    for (int period = 1; hasQuantity() && period <= lastPeriod(); ++period)
        store(period, PriceColumn, other.value(period, PriceColumn));
}

// Owner and row know their values by the same codes.
void TCustomerItem::takeOwnersValues()
{
    const UpdateLock lock(*this);
    for (const ValueColumn &column : rowClass().columns) {
        if (&column != rowClass().column(column.column) || !column.entered)
            continue;
        for (int period = 1; period <= lastPeriod(); ++period)
            store(period, column.column, owner()->GetData(period, column.code));
    }
}

void TCustomerItem::copyValuesFrom(const TCustomerItem &source)
{
    const UpdateLock lock(*this);
    for (const ValueColumn &column : rowClass().columns) {
        for (int period = column.firstPeriod; period <= lastPeriod(); ++period)
            store(period, column.column, source.value(period, column.column));
    }
}

// A row in the money unit of its variant follows the unit of the new variant; any other keeps its own.
void TCustomerItem::CloneTo(TVyrItem &target) const
{
    TVyrItem::CloneTo(target);
    auto &copy = static_cast<TCustomerItem &>(target);
    copy.m_marks = m_marks;
    if (!hasOwnMoneyUnit())
        return;
    copy.m_moneyUnit.scale = m_moneyUnit.scale;
    if (m_moneyUnit.currency != variant()->GetCurrencyID())
        copy.m_moneyUnit.currency = m_moneyUnit.currency;
}

void TCustomerItem::SaveHeadToStream(TagWriter &writer) const
{
    constexpr int NoScaleId = INT_MIN; // the scale itself follows
    TCustomEcoItem::SaveHeadToStream(writer);
    writer.WriteString(ItemFlagsToLetters(m_marks));
    writer.WriteInteger(NoScaleId);
    writer.WriteFloat(m_moneyUnit.scale);
    writer.WriteInteger(m_moneyUnit.currency);
}

void TCustomerItem::LoadHeadFromStream(TagReader &reader)
{
    TCustomEcoItem::LoadHeadFromStream(reader);
    m_marks = LettersToItemFlags(reader.ReadString());
    reader.ReadInteger(); // the id of the scale
    const double scale = reader.ReadFloat();
    const int currency = Currency::IsoCurrencyFromOldId(reader.ReadInteger(), fileVersion());
    if (std::isfinite(scale) && scale > 0)
        m_moneyUnit.scale = scale;
    if (currency >= 0)
        m_moneyUnit.currency = currency;
}
