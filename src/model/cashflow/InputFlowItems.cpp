#include "InputFlowItems.h"

#include "FactInputFlowFamily.h"

#include "model/rows/EcoLetters.h"

using namespace Qt::StringLiterals;

namespace {

using FlowSort = TCustomFactFlowItem::Sort;

constexpr EcoSet FlowTotals = {FlowFlag::Result, FlowFlag::Section, FlowFlag::Group};

constexpr ValueColumn flowColumns[] = {
    {.code = FlowCode::Reported, .column = 0, .money = Money::Variant, .firstPeriod = 0},
    {.code = FlowCode::YearBefore, .column = 1, .money = Money::Variant, .firstPeriod = 0},
};

template<FlowSort sort> Owned<TVyrItem> makeFlowRow(const RowClass &rowClass)
{
    return makeOwned<TCustomFactFlowItem>(rowClass, sort);
}

constexpr RowClass flowRowClasses[] = {
    {TDataFactFlowItem::ClassName, makeRow<TDataFactFlowItem>, flowColumns},
    {TCustomFactFlowItem::EnteredClass, makeFlowRow<FlowSort::Entered>, {}},
    {"TAddFactFlowItem", makeFlowRow<FlowSort::Added>, {}},
    {"TSumFactFlowItem", makeFlowRow<FlowSort::Total>, {}},
    {"TBegFactFlowItem", makeFlowRow<FlowSort::Opening>, {}},
    {TCustomFactFlowItem::OldClass, makeFlowRow<FlowSort::Old>, flowColumns},
    {"TRateFactFlowItem", makeFlowRow<FlowSort::Old>, flowColumns},
};

bool isFlowColumn(int code) { return code == FlowCode::Reported || code == FlowCode::YearBefore; }

} // namespace

void registerFlowItems() { registerRows(flowRowClasses); }

// Data rows

const TFactInputFlowFamily &TDataFactFlowItem::report() const
{
    return static_cast<const TFactInputFlowFamily &>(*GetFamily());
}

TCustomFactFlowItem *TDataFactFlowItem::GetEditionRow(int period) const
{
    return report().lineAt(period, GetIdentNo());
}

QString TDataFactFlowItem::GetLineName(int period) const
{
    const TCustomFactFlowItem *line = GetEditionRow(period);
    return line ? line->GetName() : QString();
}

bool TDataFactFlowItem::isFlow() const
{
    const int ident = GetIdentNo();
    return ident != FlowLine::Opening && ident != FlowLine::Closing
        && (ident != FlowLine::ExchangeDifferences || !report().AutoCalc());
}

bool TDataFactFlowItem::isTyped(int period, int column) const
{
    const TCustomFactFlowItem *const line = GetEditionRow(period);
    const bool mayFollow = line && (line->isTotal() || line->sort() == FlowSort::Opening);
    const bool follows =
        mayFollow && (!line->CanStoreValue(period, column) || value(period, column) == line->workedOut(period, column));
    return !follows && TCustomHeaderItem::isTyped(period, column);
}

Fixed TDataFactFlowItem::GetData(int period, int code) const
{
    using namespace FlowLine;
    if (code == FlowCode::OfPeriod)
        return ofPeriod(period, FlowCode::Reported);
    const auto amount = [&](int ident) { return report().amount(ident, period, code); };
    switch (GetIdentNo()) {
    case Inflows: return amount(OperatingInflows) + amount(InvestingInflows) + amount(FinancingInflows);
    case Outflows: return amount(OperatingOutflows) + amount(InvestingOutflows) + amount(FinancingOutflows);
    default: return TCustomHeaderItem::GetData(period, code);
    }
}

Fixed TDataFactFlowItem::ofPeriod(int period, int column) const
{
    const bool holdsEarlier = isFlow() && report().GetCumulative() && !report().startsYear(period)
        && period <= lastPeriod() && report().hasFlows(period, column);
    return GetData(period, column) - (holdsEarlier ? sinceYearStart(period - 1, column) : Fixed());
}

// A period without a report adds nothing to what the one before says.
Fixed TDataFactFlowItem::sinceYearStart(int period, int column) const
{
    if (!isFlow())
        return GetData(period, column);
    if (!report().GetCumulative())
        return GetSum(column, report().firstOfYear(period), period);
    while (!report().startsYear(period) && !report().hasFlows(period, column))
        --period;
    return GetData(period, column);
}

// Rows of an edition

TFactInputFlowFamily &TCustomFactFlowItem::report() const { return static_cast<TFactInputFlowFamily &>(*GetFamily()); }

TDataFactFlowItem *TCustomFactFlowItem::LinkHost() const
{
    return isHeading() || !variant() ? nullptr : report().dataRow(GetIdentNo());
}

std::vector<TCustomFactFlowItem *> TCustomFactFlowItem::parts() const
{
    std::vector<TCustomFactFlowItem *> rows;
    for (TVyrItem *branch : branches()) {
        if (auto *row = static_cast<TCustomFactFlowItem *>(branch); row->carriesValues())
            rows.push_back(row);
    }
    return rows;
}

bool TCustomFactFlowItem::holdsAmount(int period, int column) const
{
    return GetData(period, column) != Fixed()
        || std::ranges::any_of(parts(), [=](const auto *part) { return part->holdsAmount(period, column); });
}

PeriodRange TCustomFactFlowItem::periods() const { return report().GetEditionPeriods(GetGroupNo()); }

void TCustomFactFlowItem::SetCode(const QString &code)
{
    if (std::exchange(Code, code.toInt()) != Code)
        noteUnsaved();
}

void TCustomFactFlowItem::SetLinkNumber(int ident)
{
    m_linkNumber = ident;
    SetEcoFlags({FlowFlag::Linked}, ident > 0);
}

void TCustomFactFlowItem::RenameLinkedRows(const QString &name)
{
    for (TCustomFactFlowItem *later : report().laterLines(*this)) {
        later->SetName(name);
        later->SetLinkNumber(m_linkNumber);
    }
}

// The form of 2011 numbers the lines of a group by the last digit, and keeps 9 for "other".
int TCustomFactFlowItem::proposedCode() const
{
    if (!HasEcoFlag(FlowFlag::Group) || GetGroupNo() < FlowEdition::Form2011)
        return 0;
    for (int digit = 1; digit <= 8; ++digit) {
        const auto hasDigit = [digit](const TVyrItem *row) { return row->GetCode().toInt() % 10 == digit; };
        if (std::ranges::none_of(branches(), hasDigit))
            return Code + digit;
    }
    return 0;
}

void TCustomFactFlowItem::keepOtherLast()
{
    const int added = int(branches().size()) - 1;
    int other = added - 1;
    while (other >= 0 && branches()[std::size_t(other)]->IsDeleted())
        --other;
    if (HasEcoFlag(FlowFlag::Group) && other >= 0)
        moveBranch(added, other);
}

bool TCustomFactFlowItem::CanDelete() const
{
    return !HasAnyEcoFlag({FlowFlag::Result, FlowFlag::Section, FlowFlag::Official});
}

bool TCustomFactFlowItem::CanRename() const
{
    return m_sort == Sort::Entered
        && (!IsStandard() || (HasEcoFlag(FlowFlag::OpenName) && HasEcoFlag(FlowFlag::OwnName)));
}

bool TCustomFactFlowItem::CanInsertChild() const
{
    return m_sort == Sort::Entered
        && !HasAnyEcoFlag({FlowFlag::Result, FlowFlag::Section, FlowFlag::OfUser, FlowFlag::Heading});
}

bool TCustomFactFlowItem::IsExpandable() const { return LiveChildCount() > 0 && !HasAnyEcoFlag(FlowTotals); }

int TCustomFactFlowItem::GetLevel() const
{
    int level = HasEcoFlag(FlowFlag::Group) ? -2 : -1;
    for (const TVyrItem *above = parent(); above; above = above->parent())
        level += !above->HasAnyEcoFlag({FlowFlag::Group, FlowFlag::Hidden});
    return level;
}

// Totals

bool TCustomFactFlowItem::IsAutoTotal() const
{
    // Nobody can enter a row that is not listed.
    return HasEcoFlag(FlowFlag::Hidden)
        || (report().AutoCalc() && (m_sort == Sort::Opening || HasAnyEcoFlag(FlowTotals)));
}

Fixed TCustomFactFlowItem::workedOut(int period, int column) const
{
    if (m_sort == Sort::Total) // where nothing has flowed, there is no report to close
        return report().changesCash(period, column) ? report().expectedClosing(period, column) : Fixed();
    if (m_sort == Sort::Opening)
        return report().expectedOpening(period, column);
    Fixed sum;
    for (const TCustomFactFlowItem *part : parts()) {
        const Fixed amount = part->GetData(period, column);
        sum = part->isOutflow() == isOutflow() ? sum + amount : sum - amount;
    }
    return sum;
}

void TCustomFactFlowItem::SumChildren(PeriodRange range)
{
    for (int period : range) {
        for (int column : FlowCode::columns)
            put(period, column, workedOut(period, column));
    }
}

FollowingTotals::FollowingTotals(const TCustomFactFlowItem &row, int period, int column) :
    m_report(&row.report()), m_period(period), m_column(column)
{
    // An import fills a new variant: what its file says stays, and the checks report what disagrees.
    if (!row.variant()->followsEdits() || row.variant()->GetIsCreateNewProject())
        return;
    const bool isWholeReport = !row.parent(), isOpening = row.sort() == FlowSort::Opening;
    if (!isWholeReport) {
        m_opensReport = !isOpening && m_report->amount(FlowLine::Opening, period, column) == Fixed()
            && !m_report->changesCash(period, column);
        for (auto *total = row.parentLine(); total && total->carriesValues(); total = total->parentLine())
            note(*total, period);
        if (auto *closing = m_report->line(row.GetGroupNo(), FlowLine::Closing); closing && closing != &row)
            note(*closing, period);
    }
    if (!m_report->GetCumulative())
        noteLaterBalances();
    else if (isWholeReport || isOpening)
        noteLaterReports();
}

// Reports of single periods go on from each other. Of those that are still empty, the first one gets its opening
// balance.
void FollowingTotals::noteLaterBalances()
{
    bool wasReported = true;
    for (int later = m_period + 1; later <= m_report->variant()->periods().lastIndex(); ++later) {
        TCustomFactFlowItem *opening = m_report->lineAt(later, FlowLine::Opening),
                            *closing = m_report->lineAt(later, FlowLine::Closing);
        if (!opening || !closing)
            return;
        const bool isBlank = m_report->isBlank(later, m_column);
        if (!isBlank && opening->GetData(later, m_column) != opening->workedOut(later, m_column))
            return;
        if (!isBlank || wasReported)
            m_totals.push_back({opening, later, false});
        wasReported = m_report->isReported(later, m_column);
        if (wasReported)
            note(*closing, later);
    }
}

// The opening balance of a year is also that of its later reports, if they count from its start.
void FollowingTotals::noteLaterReports()
{
    for (int later = m_period + 1; later <= m_report->variant()->periods().lastIndex(); ++later) {
        TCustomFactFlowItem *closing = m_report->lineAt(later, FlowLine::Closing);
        if (closing && m_report->openingPeriod(later) == m_period && m_report->isReported(later, m_column))
            note(*closing, later);
    }
}

// A balance that agrees with its own report does so in the copy too. One that was entered otherwise is copied.
void FollowingTotals::noteBalancesLike(int sourcePeriod, int sourceColumn)
{
    const auto balance = [&](int ident) { return m_report->amount(ident, sourcePeriod, sourceColumn); };
    std::vector<Total> own;
    if (m_report->goesOn(m_period, m_column)
        && (!m_report->goesOn(sourcePeriod, sourceColumn)
            || balance(FlowLine::Opening) == m_report->expectedOpening(sourcePeriod, sourceColumn)))
        own.push_back({m_report->lineAt(m_period, FlowLine::Opening), m_period, false});
    if (m_report->isReported(sourcePeriod, sourceColumn)
        && balance(FlowLine::Closing) == m_report->expectedClosing(sourcePeriod, sourceColumn))
        own.push_back({m_report->lineAt(m_period, FlowLine::Closing), m_period, true});
    m_totals.insert(m_totals.begin(), own.begin(), own.end());
}

void FollowingTotals::note(TCustomFactFlowItem &total, int period)
{
    const Fixed amount = total.GetData(period, m_column);
    const bool standsAlone =
        total.sort() == FlowSort::Total && amount != Fixed() && !m_report->changesCash(period, m_column);
    const Fixed expected =
        standsAlone ? m_report->expectedClosing(period, m_column) : total.workedOut(period, m_column);
    if (total.IsAutoTotal() || amount == Fixed() || amount == expected)
        m_totals.push_back({&total, period, standsAlone});
}

void FollowingTotals::update() const
{
    if (m_opensReport && m_report->changesCash(m_period, m_column))
        m_report->openReport(m_period, m_column);
    for (const auto &[total, period, standsAlone] : m_totals) {
        const bool isWorkedOut = total->isTotal() || total->sort() == FlowSort::Opening;
        if (standsAlone)
            total->put(period, m_column, m_report->expectedClosing(period, m_column));
        else if (isWorkedOut) // else it has lost its last part, and keeps the amount
            total->put(period, m_column, total->workedOut(period, m_column));
    }
}

// Values

Fixed TCustomFactFlowItem::GetData(int period, int code) const
{
    if (m_sort == Sort::Old)
        return TCustomHeaderItem::GetData(period, code);
    const TDataFactFlowItem *data = LinkHost();
    if (!data || IsDeleted())
        return {};
    if (!isFlowColumn(code))
        return shownFlow(*this, period, code);
    return m_sort == Sort::Opening && report().openingPeriod(period) != period ? Fixed() : data->GetData(period, code);
}

void TCustomFactFlowItem::put(int period, int column, Fixed value)
{
    if (TDataFactFlowItem *data = LinkHost())
        data->store(period, column, value);
}

void TCustomFactFlowItem::SetData(int period, int code, Fixed value)
{
    if (!LinkHost() || !isFlowColumn(code) || period < 0 || period > lastPeriod())
        return;
    const bool isEdit = variant()->followsEdits() && !variant()->GetIsCreateNewProject();
    const FollowingTotals totals(*this, period, code);
    put(period, code, isEdit && value == Fixed() && isTotal() ? workedOut(period, code) : value);
    totals.update();
}

bool TCustomFactFlowItem::CanStoreValue(int period, int code) const
{
    if (!LinkHost() || !isFlowColumn(code) || period < 0 || period > lastPeriod())
        return false;
    if (m_sort != Sort::Opening)
        return !IsAutoTotal();
    return period == report().GetFirstEvaluatedPeriod() || (!IsAutoTotal() && report().openingPeriod(period) == period);
}

void TCustomFactFlowItem::copyBelow(int sourceColumn, int targetColumn, int targetPeriod, int sourcePeriod)
{
    for (TCustomFactFlowItem *part : parts())
        part->copyBelow(sourceColumn, targetColumn, targetPeriod, sourcePeriod);
    // A later report of a year has no opening balance of its own.
    const bool isInSource = m_sort != Sort::Opening || report().openingPeriod(sourcePeriod) == sourcePeriod;
    if (isInSource && (CanStoreValue(targetPeriod, targetColumn) || HasEcoFlag(FlowFlag::Hidden)))
        put(targetPeriod, targetColumn, GetData(sourcePeriod, sourceColumn));
}

void TCustomFactFlowItem::CopyValue(int sourceColumn, int targetColumn, int targetPeriod, int sourcePeriod)
{
    if (IsDeleted() || !isFlowColumn(sourceColumn) || !isFlowColumn(targetColumn) || !periods().contains(targetPeriod))
        return;
    FollowingTotals totals(*this, targetPeriod, targetColumn);
    if (!parent())
        totals.noteBalancesLike(sourcePeriod, sourceColumn);
    copyBelow(sourceColumn, targetColumn, targetPeriod, sourcePeriod);
    totals.update();
}

void TCustomFactFlowItem::CopyPeriodData(int code, int from, int to)
{
    for (int period : PeriodRange{from + 1, to})
        CopyValue(code, code, period, from);
}

void TCustomFactFlowItem::clearBelow(int period, int column)
{
    for (TCustomFactFlowItem *part : parts())
        part->clearBelow(period, column);
    put(period, column, Fixed());
}

void TCustomFactFlowItem::ClearPeriodData(int code, int from, int to)
{
    if (IsDeleted() || !isFlowColumn(code))
        return;
    for (int period : PeriodRange{from, std::min(to, periods().to)}) {
        if (!holdsAmount(period, code))
            continue;
        const FollowingTotals totals(*this, period, code);
        clearBelow(period, code);
        if (isTotal())
            put(period, code, workedOut(period, code));
        totals.update();
    }
}

void TCustomFactFlowItem::AssignValues(TCustomFactFlowItem &target) const
{
    for (int period : periods()) {
        for (int column : FlowCode::columns)
            target.put(period, column, GetData(period, column));
    }
}

// Files

TCustomFactFlowItem::YearToDate TCustomFactFlowItem::GetYearToDate() const
{
    if (m_sort == Sort::Total || m_sort == Sort::Opening)
        return NeverConverted;
    return m_sort == Sort::Entered && variant() && report().GetCumulative() ? Cumulative : PerPeriod;
}

void TCustomFactFlowItem::SaveHeadToStream(TagWriter &writer) const
{
    TCustomHeaderItem::SaveHeadToStream(writer);
    writer.WriteInteger(GetYearToDate());
    writer.WriteString(FlowFlagsToLetters(GetEcoFlags()));
    writer.WriteInteger(Code);
}

void TCustomFactFlowItem::LoadHeadFromStream(TagReader &reader)
{
    TCustomHeaderItem::LoadHeadFromStream(reader);
    reader.ReadInteger(); // whether it counts from the start of the year: the family's switch says that
    if (isFromBefore(EcoFlagsVersion()))
        return loadOldHead(reader);
    AssignEcoFlags(FlowFlagsFromLetters(reader.ReadString()));
    Code = reader.ReadInteger();
}

std::uint32_t TCustomFactFlowItem::oldFlags(std::uint32_t flags) const
{
    return isFromBefore(FlowVersion::TodaysIdents) ? ConvertOldItemFlags(flags) : flags;
}

void TCustomFactFlowItem::loadOldHead(TagReader &reader)
{
    constexpr std::uint32_t AsInOtherRows = 0xDFF;
    constexpr int fromBit24[] = {FlowFlag::OpenName, FlowFlag::Heading, FlowFlag::OfUser, FlowFlag::OwnName};
    EcoSet flags = EcoSet::fromWord(Flags() & AsInOtherRows);
    for (int bit = 0; bit < int(std::size(fromBit24)); ++bit)
        flags = Flags() >> (24 + bit) & 1 ? flags.with({fromBit24[bit]}) : flags;
    AssignEcoFlags(flags);

    reader.ReadFloat(); // the dates and the periods of its edition, which the family knows
    reader.ReadFloat();
    reader.ReadInteger();
    reader.ReadInteger();

    if (m_sort != Sort::Old || GetIdentNo() != FlowLine::ExchangeDifferences
        || !isFromBefore(FlowVersion::UnscaledDifferences))
        return;
    for (int period = 1; period <= lastPeriod(); ++period) { // they were kept in the variant's money unit
        for (int column : FlowCode::columns)
            store(period, column, value(period, column).times(variant()->GetScaleValue()));
    }
}
