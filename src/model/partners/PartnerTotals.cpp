#include "PartnerTotals.h"

#include "PartnersFamily.h"

#include "model/economy/ChildSums.h"
#include "model/names/EcoFlag.h"
#include "model/names/Groups.h"

namespace {

constexpr int SummedTermsColumns = TermsCode::computedVat(Term::Whole); // those that have the numbers of their codes

constexpr auto totalTermsColumns = [] {
    const int debts[] = {TermsCode::LongDebt, TermsCode::ShortDebt, TermsCode::VatInLongDebt,
        TermsCode::ExciseInLongDebt, TermsCode::VatInShortDebt, TermsCode::ExciseInShortDebt};
    std::array<ValueColumn, SummedTermsColumns + std::size(debts)> columns{};
    int column = 0;
    for (; column < SummedTermsColumns; ++column)
        columns[std::size_t(column)] = {.code = column, .column = column};
    columns[TermsCode::vat(Term::Whole)].code = TermsCode::computedVat(Term::Whole); // the VAT of the turnover itself
    for (int code : debts) {
        const bool isBalance = code == TermsCode::LongDebt || code == TermsCode::ShortDebt;
        columns[std::size_t(column)] = {.code = code, .column = column, .stored = isBalance};
        ++column;
    }
    return columns;
}();

int storedTotalTermsColumns(int version)
{
    return version < PartnerFormat::Vat ? 8 : version < PartnerFormat::Debts ? 16 : 18;
}

template<class ValueOf> Fixed sumOfTerms(const TSumPartnerItem &total, ValueOf valueOf)
{
    return sumBelow(total, [&](const TVyrItem &row) { return valueOf(static_cast<const TPartnerItem &>(row)); });
}

} // namespace

constexpr RowClass TSumPartnerItem::Class = {
    "TSumPartnerItem", makeRow<TSumPartnerItem>, totalTermsColumns, storedTotalTermsColumns};
constexpr RowClass TMainPartnerItem::Class = {"TMainPartnerItem", makeRow<TMainPartnerItem>, {}};
constexpr RowClass TTotalPartnerItem::Class = {"TTotalPartnerItem", makeRow<TTotalPartnerItem>, {}};

bool TSumPartnerItem::HasExcise() const
{
    return std::ranges::any_of(
        branches(), [](const TVyrItem *row) { return static_cast<const TPartnerItem *>(row)->HasExcise(); });
}

int TSumPartnerItem::LiveChildCount() const
{
    return int(std::ranges::count_if(branches(), [](const TVyrItem *row) { return row->LiveChildCount() > 0; }));
}

void TSumPartnerItem::evaluate(PeriodRange periods)
{
    std::vector<ColumnSum> sums(totalTermsColumns.size(), ColumnSum(periods));
    for (TVyrItem *row : branches()) {
        row->evaluate(periods);
        for (const ValueColumn &column : totalTermsColumns)
            static_cast<const TPartnerItem *>(row)->addTo(sums[std::size_t(column.column)], column.code);
    }
    for (const ValueColumn &column : totalTermsColumns)
        sums[std::size_t(column.column)].storeIn(*this, column.column);
}

Fixed TSumPartnerItem::landPaid(int period) const
{
    return sumOfTerms(*this, [=](const TPartnerItem &terms) { return terms.landPaid(period); });
}

Fixed TSumPartnerItem::openingDebtRepaid(int period, RowKey debt) const
{
    return sumOfTerms(*this, [=](const TPartnerItem &terms) { return terms.openingDebtRepaid(period, debt); });
}

Fixed TSumPartnerItem::GetData(int period, int code) const
{
    if (period < 1 || period > lastPeriod() || code < 0)
        return {};
    if (code < SummedTermsColumns)
        return value(period, code);
    if (code == TermsCode::percent(Term::Whole))
        return Fixed::whole(100);
    for (Term::Index term : Term::Shares) {
        if (code == TermsCode::percent(term) || code == TermsCode::share(term)) {
            const Fixed all = code == TermsCode::share(term) ? Term::WholeShare : Fixed::whole(100);
            return Fixed::muldiv(value(period, term), all, value(period, Term::Whole));
        }
    }
    if (code == TermsCode::ShortAdvanceVat || code == TermsCode::LongAdvanceVat) {
        const bool buys = GetGroupNo() == RowGroup::Suppliers || GetGroupNo() == RowGroup::AssetSuppliers;
        const bool isReformed = variant()->periods().GetDate(period - 1) > AdvanceVatReform;
        return buys && isReformed ? sumBelow(*this, period, code) : Fixed();
    }
    if (isCustomer() ? CashLine::isReceipt(code) : CashLine::isPayment(code))
        return cashLine(period, code == CashLine::AllReceived ? int(CashLine::Received) : code);
    return TBasePartnerItem::GetData(period, code);
}

const TPartnersFamily &TMainPartnerItem::partners() const
{
    return dynamic_cast<const TPartnersFamily &>(*GetFamily());
}

void TMainPartnerItem::bind(int partnerId)
{
    constexpr int LastOrder = 65535;
    const bool isOthers = partnerId == TPartnerRecord::OthersID;
    m_partnerId = partnerId;
    setId(ItemId::of(0, isOthers ? OthersIdent : std::clamp(partnerId, 0, int(INT16_MAX))));
    setOrder(isOthers ? LastOrder : partnerId);
    SetEcoFlags({EcoFlag::Section}, true);
}

QString TMainPartnerItem::GetName() const
{
    const TPartnerRecord *record = partners().record(m_partnerId);
    return record ? record->Name : QString();
}

Fixed TMainPartnerItem::GetData(int period, int code) const
{
    if (code == CashLine::Balance)
        return cashLine(period, CashLine::Received) - cashLine(period, CashLine::Paid);
    if (code == 0)
        return cashLine(period, CashLine::Paid);
    return CashLine::isReceipt(code) || CashLine::isPayment(code) ? cashLine(period, code)
                                                                  : TVyrItem::GetData(period, code);
}

Fixed TMainPartnerItem::cashLine(int period, int code) const
{
    Fixed sum;
    for (int role : PartnerRoles) {
        const TVyrItem *terms = partners().FindPartnerRow(m_partnerId, role);
        if (terms && (role == TPartnerRecord::Buyer) == CashLine::isReceipt(code))
            sum += terms->GetData(period, code);
    }
    return sum;
}

Kind TMainPartnerItem::GetValueKind(int code) const
{
    return CashLine::isReceipt(code) || CashLine::isPayment(code) || code == CashLine::Balance ? Kind::Money
                                                                                               : Kind::None;
}

void TMainPartnerItem::CloneTo(TVyrItem &target) const { dynamic_cast<TMainPartnerItem &>(target).bind(m_partnerId); }

void TMainPartnerItem::SaveHeadToStream(TagWriter &writer) const
{
    TVyrItem::SaveHeadToStream(writer);
    writer.WriteInteger(m_partnerId);
}

void TMainPartnerItem::LoadHeadFromStream(TagReader &reader)
{
    TVyrItem::LoadHeadFromStream(reader);
    bind(reader.ReadInteger());
}

Fixed TTotalPartnerItem::cashLine(int period, int code) const
{
    Fixed sum;
    for (const TVyrItem *partner : branches())
        sum += partner->GetData(period, code);
    return sum;
}
