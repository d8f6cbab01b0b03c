#include "NormedExpense.h"

#include "MatExpensesItems.h"

#include "model/economy/ChildSums.h"
#include "model/economy/Stock.h"

Entry readEntry(TagReader &reader)
{
    const int entry = reader.ReadInteger();
    if (entry < int(Entry::Unit) || entry > int(Entry::Parent))
        throw EReadError();
    return Entry(entry);
}

bool hasNorms(const TVyrItem &row)
{
    auto *expense = dynamic_cast<TExpensesItem *>(const_cast<TVyrItem *>(&row));
    const NormList *norms = expense ? expense->MasterList() : nullptr;
    return (norms && std::ranges::any_of(*norms, [](const auto &norm) { return norm->hasEntries(); }))
        || std::ranges::any_of(
            row.branches(), [](const TItemStub *branch) { return hasNorms(static_cast<const TVyrItem &>(*branch)); });
}

template<class Base> bool NormedExpense<Base>::isLive() const
{
    return m_hasSettings && this->parent() && !this->variant()->GetInUse();
}

template<class Base> Entry NormedExpense<Base>::GetInTotal() const
{
    return m_entry == Entry::Parent && this->parent() ? this->parent()->GetInTotal() : m_entry;
}

template<class Base> void NormedExpense<Base>::SetInTotal(Entry entry)
{
    if (isLive() && entry != Entry::Parent && entry != m_norms.entry()) {
        for (TVyrItem *branch : this->branches())
            branch->SetInTotal(entry);
        convertNorms(entry);
    }
    const Entry kept = hasOwnSettings() ? entry : Entry::Parent;
    if (std::exchange(m_entry, kept) != kept)
        this->reshaped();
}

template<class Base> void NormedExpense<Base>::convertNorms(Entry entry)
{
    if (this->LiveChildCount() == 0 && !this->HasEcoFlag(EcoFlag::Group))
        m_norms.convertTo(entry);
    else
        m_norms.follow(entry, m_norms.inMoney());
}

// The exact quotient, which is the same before and after, so that norms come back as they were. A period without use
// takes the price of the nearest one with it, else its norms would be lost.
template<class Base> double NormedExpense<Base>::priceForConversion(int period) const
{
    if (period == 0)
        return m_norms.price(0);
    const auto exactPrice = [this](int other) {
        const Fixed quantity = this->value(other, EcoColumn::Quantity);
        return quantity != Fixed() ? double(this->value(other, EcoColumn::Sum).toReal() / quantity.toReal()) : 0;
    };
    if (const double price = nearestPrice(period, this->lastPeriod(), exactPrice); price != 0)
        return price;
    const auto priceIn = [this](int other) { return this->value(other, EcoColumn::Price); };
    return double(nearestPrice(period, this->lastPeriod(), priceIn).toReal());
}

template<class Base> void NormedExpense<Base>::convertNorms(bool inMoney)
{
    m_norms.convertMeasure(inMoney, [this](int period) { return priceForConversion(period); });
}

template<class Base> void NormedExpense<Base>::settleNorms()
{
    convertNorms(this->NormsInMoney());
    if (const Entry entry = GetInTotal(); entry != m_norms.entry())
        convertNorms(entry);
}

// What the norms make of the output follows them; they are compared themselves. Of what they give in quantities, the
// sum may have been typed.
template<class Base> bool NormedExpense<Base>::isTyped(int period, int column) const
{
    const int ofNorms = m_norms.inMoney() ? EcoColumn::Sum : EcoColumn::Quantity;
    const bool follows = period > 0 && this->goesByNorms() && column == ofNorms;
    return !follows && Base::isTyped(period, column);
}

template<class Base> void NormedExpense<Base>::takeParentSettings() { SetInTotal(this->parent()->GetInTotal()); }

template<class Base> void NormedExpense<Base>::AssignEcoFlags(EcoSet flags)
{
    const bool hadOwn = hasOwnSettings();
    Base::AssignEcoFlags(flags);
    if (!isLive() || hadOwn == hasOwnSettings())
        return;
    if (hadOwn)
        takeParentSettings();
    else
        keepSettings();
}

// A new row may use every product; the user then ticks those that it does.
template<class Base> void NormedExpense<Base>::Init()
{
    Base::Init();
    m_hasSettings = true;
    const VariantContext &context = *this->variant();
    if (!context.GetInUse())
        return settleNorms();
    m_norms.follow(GetInTotal(), this->NormsInMoney());
    if (this->sumsRows() || !isByNorms(m_norms.entry()))
        return m_norms.clear();
    m_norms.bind();
    if (m_norms.empty() && context.GetIsCreateNewProject())
        m_norms.addAllProducts();
}

template<class Base> void NormedExpense<Base>::handOver(TCustomEcoItem &heir)
{
    Base::handOver(heir);
    if (auto *row = dynamic_cast<NormedExpense *>(&heir)) {
        row->m_norms.follow(m_norms.entry(), m_norms.inMoney());
        m_norms.moveTo(row->m_norms);
    }
}

template<class Base> void NormedExpense<Base>::branchJoined(TVyrItem &branch)
{
    Base::branchJoined(branch);
    m_norms.clear();
}

template<class Base> void NormedExpense<Base>::SetDeleted(bool deleted)
{
    const TVyrItem *above = this->parent();
    const bool wasLastByNorms = deleted && !this->IsDeleted() && above && above->IsStandard()
        && above->LiveChildCount() == 1 && this->goesByNorms();
    Base::SetDeleted(deleted);
    if (wasLastByNorms)
        this->CheckCostSharingMethod(above->GetIdentNo());
}

// In a fact variant: what the products sold hold of it. Revenue without a quantity takes what was made in the period.
template<class Base> void NormedExpense<Base>::CalcNormsValue(PeriodRange periods)
{
    if (this->sumsRows() || !this->goesByNorms() || !this->variant()->GetIsFact())
        return Base::CalcNormsValue(periods);
    for (int period : PeriodRange{std::max(periods.from, 1), periods.to}) {
        double sold = 0;
        for (const auto &norm : m_norms) {
            if (norm->isBlank())
                continue;
            norm->CalcRealizeData(period);
            if (norm->product().value(period, EcoColumn::Quantity) != Fixed())
                sold += norm->GetValue(period, NormValue::SoldMoney);
            else if (norm->product().value(period, EcoColumn::Sum) != Fixed())
                sold += norm->finishedMoney(period) / this->variant()->GetDenominationFactor(period);
        }
        this->SetTableValue(Base::Table::Sold, period, Fixed::fromReal(sold).value_or(Fixed()));
    }
}

// Costs by norms are not scaled to the report.
template<class Base> Fixed NormedExpense<Base>::GetSRValue(int period) const
{
    if (this->IsDeleted() || !this->variant()->GetIsFact() || !this->goesByNorms())
        return Base::GetSRValue(period);
    return this->sumsRows() ? sumBelow(*this, period, EcoCode::ReportedSum)
                            : this->GetTableValue(Base::Table::Sold, period);
}

template<class Base> void NormedExpense<Base>::CreateParam(const ItemParams &params)
{
    Base::CreateParam(params);
    if (params.entry && hasOwnSettings())
        SetInTotal(*params.entry);
}

template<class Base> void NormedExpense<Base>::CloneTo(TVyrItem &target) const
{
    Base::CloneTo(target);
    m_norms.copyTo(static_cast<NormedExpense &>(target).m_norms);
}

template<class Base> void NormedExpense<Base>::SaveHeadToStream(TagWriter &writer) const
{
    Base::SaveHeadToStream(writer);
    m_norms.save(writer);
    writer.WriteInteger(int(m_entry));
}

template<class Base> void NormedExpense<Base>::LoadHeadFromStream(TagReader &reader)
{
    Base::LoadHeadFromStream(reader);
    m_norms.load(reader);
    if (!this->isFromBefore(entryVersion()))
        m_entry = readEntry(reader);
}

template class NormedExpense<TExpensesItem>;
template class NormedExpense<TCustomMatExpensesItem>;
