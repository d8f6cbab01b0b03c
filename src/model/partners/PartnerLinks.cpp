#include "PartnerLinks.h"

#include "PartnerItem.h"

#include "base/ListEdits.h"
#include "model/economy/ChildSums.h"
#include "model/families/Family.h"
#include "model/objects/ClassRegistry.h"

#include <cstring>
#include <unordered_map>

ItemId partnerRowId(int partnerGroup, const TVyrItem &owner, int partnerIdent)
{
    const int group = partnerGroup + owner.GetIdentNo();
    if (group > INT16_MAX) // new rows get no such number
        throw EReadError();
    return ItemId::of(group, partnerIdent);
}

TPartnerLinksObject *partnerLinksOf(const TVyrItem &row, int group)
{
    auto *owner = dynamic_cast<PartnerOwner *>(const_cast<TVyrItem *>(&row));
    return owner ? owner->GetPartnerLinks(group) : nullptr;
}

TCustomerItem *TPartnerLinksObject::FindPartnerLink(int partnerId) const
{
    const auto found = std::ranges::find(m_rows, std::optional(partnerId), &TCustomerItem::partnerId);
    return found == m_rows.end() ? nullptr : *found;
}

Fixed TPartnerLinksObject::GetData(int period, int code) const
{
    if (Count() > 1 && m_rows.front()->GetValueKind(code) == Kind::Price)
        return {};
    Fixed sum;
    for (const TCustomerItem *row : m_rows)
        sum += row->GetData(period, code);
    return sum;
}

Fixed TPartnerLinksObject::firstPrice(int period) const
{
    const auto priceOf = [period](const TCustomerItem *row) { return row->value(period, EcoColumn::Price); };
    const auto priced = std::ranges::find_if(m_rows, [](Fixed price) { return price != Fixed(); }, priceOf);
    return priced == m_rows.end() ? Fixed() : priceOf(*priced);
}

bool TPartnerLinksObject::evensOut(int period) const
{
    Fixed sum;
    bool isAnyMoved = false;
    for (const TCustomerItem *row : m_rows) {
        const Fixed quantity = row->value(period, EcoColumn::Quantity);
        sum += quantity;
        isAnyMoved |= quantity != Fixed();
    }
    return isAnyMoved && sum == Fixed();
}

bool TPartnerLinksObject::bringsUnpriced(int period) const
{
    return std::ranges::any_of(m_rows, [period](const TCustomerItem *row) {
        return row->value(period, EcoColumn::Quantity) > Fixed() && row->value(period, EcoColumn::Sum) == Fixed()
            && row->value(period, EcoColumn::Price) == Fixed();
    });
}

void TPartnerLinksObject::passColumn(PeriodRange periods, int column, int ownersColumn) const
{
    if (const TCustomerItem *row = only()) {
        if (row->isBlank(column))
            return m_owner.storeZeros(periods, ownersColumn);
        const std::span<const Fixed> values = row->values(column), present = m_owner.values(ownersColumn);
        // Mostly nothing has changed, which is quick to see.
        if (values.size() != present.size() || std::memcmp(values.data(), present.data(), values.size_bytes()) != 0)
            m_owner.storeEach(periods, ownersColumn, [values](int period) { return values[std::size_t(period)]; });
        return;
    }
    ColumnSum sum(periods);
    for (const TCustomerItem *row : m_rows)
        sum.add(*row, column);
    sum.storeIn(m_owner, ownersColumn);
}

void TPartnerLinksObject::passValue(PeriodRange periods, int code, int ownersColumn, bool applies) const
{
    if (applies)
        m_owner.storeEach(periods, ownersColumn, [this, code](int period) { return GetData(period, code); });
    else
        m_owner.storeZeros(periods, ownersColumn);
}

bool TPartnerLinksObject::canWriteThrough(int code) const
{
    const TCustomerItem *row = only();
    return row && (row->GetValueKind(code) == Kind::Quantity || !row->hasOwnMoneyUnit());
}

bool TPartnerLinksObject::writeThrough(int period, int code, Fixed value)
{
    if (!canWriteThrough(code))
        return false;
    only()->SetData(period, code, value);
    return true;
}

void TPartnerLinksObject::ensureRows()
{
    if (!m_rows.empty())
        return;
    if (const TVyrItem *above = m_owner.parent()) {
        if (TPartnerLinksObject *inherited = partnerLinksOf(*above, makeRow()->PartnerGroup()))
            inherited->moveTo(*this);
    }
    ensureDefault();
}

TCustomerItem &TPartnerLinksObject::ensureDefault()
{
    if (!m_rows.empty())
        return *m_rows.front();
    Owned<TCustomerItem> made = makeRow();
    const int others = othersIdent(made->partnerRole(m_owner));
    TCustomerItem &row = adopt(std::move(made), others);
    row.takeOwnersValues();
    return row;
}

TCustomerItem &TPartnerLinksObject::add(const TPartnerItem &partner)
{
    const TCustomerItem *const first = m_rows.empty() ? nullptr : m_rows.front();
    TCustomerItem &row = adopt(makeRow(), partner.GetIdentNo());
    if (first)
        row.takePrices(*first);
    return row;
}

Owned<TCustomerItem> TPartnerLinksObject::makeRow() const
{
    const QString name = QString::fromLatin1(m_rowClass);
    Owned<TCustomerItem> row = ownedCast<TCustomerItem>(ClassRegistry::create(name));
    if (!row)
        throw EDataObjError(QStringLiteral("Не зарегистрирован класс \"%1\"").arg(name));
    return row;
}

TCustomerItem &TPartnerLinksObject::adopt(Owned<TCustomerItem> made, int partnerIdent)
{
    made->setId(partnerRowId(made->PartnerGroup(), m_owner, partnerIdent));
    made->setOrder(m_rows.empty() ? 1 : m_rows.back()->Order() + 1);
    made->AssignEcoFlags(made->newRowFlags());
    TCustomerItem &row = m_owner.GetFamily()->add(std::move(made));
    row.enter(this);
    row.Init();
    return row;
}

void TPartnerLinksObject::remove(TCustomerItem &row) { row.Host()->Remove(row); }

void TPartnerLinksObject::clear()
{
    while (!m_rows.empty())
        remove(*m_rows.back());
}

// A family numbers its rows anew when it is saved or copied, in the order of its list: so they change places there too.
void TPartnerLinksObject::move(int from, int to)
{
    ListEdits::move(m_rows, from, std::clamp(to, 0, Count() - 1));

    TFamily &family = *m_owner.GetFamily();
    std::unordered_map<const TVyrObject *, int> places;
    for (const auto &child : family.children())
        places.emplace(child.get(), int(places.size()));
    int order = 0;
    for (TCustomerItem *row : m_rows) {
        row->setOrder(++order);
        places[row] = family.Count() + order;
    }
    family.Sort([&places](const TVyrObject &a, const TVyrObject &b) { return places.at(&a) < places.at(&b); });
    m_owner.variant()->rowChanged(m_owner, 0); // while nothing is sold, the price of the first counts
    m_owner.variant()->SetDataChanged(true);
}

void TPartnerLinksObject::moveTo(TPartnerLinksObject &target)
{
    for (TCustomerItem *row : std::vector(m_rows))
        row->enter(&target);
}

void TPartnerLinksObject::PassExcise()
{
    for (TCustomerItem *row : m_rows)
        row->marksChanged();
}

void TPartnerLinksObject::changeUnit(double factor)
{
    for (TCustomerItem *row : m_rows)
        row->changeUnit(factor);
}

void TPartnerLinksObject::rowEnds()
{
    const bool allEnd = m_owner.variant() && m_owner.variant()->GetDestroying();
    while (allEnd && !m_rows.empty())
        m_rows.back()->enter(nullptr);
    clear();
}
