#include "FactInputFlowFamily.h"

#include "InpBudgetFamily.h"

#include "model/economy/CalendarPoints.h"
#include "model/objects/ClassRegistry.h"

using namespace Qt::StringLiterals;

namespace {

// The analysis form: the classes to which the user assigns rows of the report. It holds no amounts.
class TFlowAnalysisFamily final : public TTreeFamily {
public:
    static constexpr const char *ClassName = "TFlowAnalysisFamily";

    TFlowAnalysisFamily() : TTreeFamily(Family::CashFlowAnalysis) { }
    const char *className() const override { return ClassName; }
    void Evaluate(int, int) override { }
};

constexpr StdRow flowSums[] = {
    {.className = TDataFactFlowItem::ClassName,
        .id = {FlowEdition::Data, FlowLine::Inflows},
        .flags = {FlowFlag::Section},
        .name = u"Приток денежных средств, всего",
        .listed = false},
    {.className = TDataFactFlowItem::ClassName,
        .id = {FlowEdition::Data, FlowLine::Outflows},
        .flags = {FlowFlag::Section},
        .name = u"Отток денежных средств, всего",
        .listed = false},
};

// Without it the line above is no sum any more, and entered itself.
TCustomFactFlowItem *lineOfLastPart(const TCustomFactFlowItem &row)
{
    TCustomFactFlowItem *const line = row.parentLine();
    return line && line->carriesValues() && std::ranges::equal(line->parts(), std::array{&row}) ? line : nullptr;
}

} // namespace

void registerCashFlow()
{
    registerFlowItems();
    registerBudget();
    ClassRegistry::add<TGlbFactInpFlowFamily>();
    ClassRegistry::add<TFactInputFlowFamily>();
    ClassRegistry::add<TFlowAnalysisFamily>();
}

// Editions and periods

int TFactInputFlowFamily::GetFormEdition(int period) const
{
    const auto next =
        std::ranges::upper_bound(m_editions, variant()->periods().GetDate(period), {}, &FlowFormEdition::start);
    return next == m_editions.begin() ? 0 : std::prev(next)->code;
}

PeriodRange TFactInputFlowFamily::GetEditionPeriods(int edition) const
{
    const TDateManager &dates = variant()->periods();
    PeriodRange periods{::startsYear(dates, 1) ? 1 : 0, dates.lastIndex()};
    while (periods.from <= periods.to && GetFormEdition(periods.from) != edition)
        ++periods.from;
    while (periods.to >= periods.from && GetFormEdition(periods.to) != edition)
        --periods.to;
    return periods;
}

bool TFactInputFlowFamily::IsEditionInUse(int edition) const
{
    if (edition == FlowEdition::Form2003 && isFromBefore(FlowVersion::Editions)) // such files know no other
        return true;
    const PeriodRange periods = GetEditionPeriods(edition);
    return periods.from <= periods.to;
}

int TFactInputFlowFamily::NextEditionCode(int edition) const
{
    const auto own = std::ranges::find(m_editions, edition, &FlowFormEdition::code);
    return m_editions.end() - own > 1 ? std::next(own)->code : -1;
}

int TFactInputFlowFamily::GetFirstEvaluatedPeriod() const
{
    int first = firstReport(*variant());
    while (first <= variant()->periods().lastIndex() && GetFormEdition(first) == 0)
        ++first;
    return first;
}

int TFactInputFlowFamily::firstOfYear(int period) const
{
    while (!startsYear(period))
        --period;
    return period;
}

int TFactInputFlowFamily::openingPeriod(int period) const
{
    return m_cumulative ? std::min(period, std::max(firstOfYear(period), GetFirstEvaluatedPeriod())) : period;
}

// Rows

TVyrItem *TFactInputFlowFamily::FindItem(ItemId id) const
{
    const bool isInNoForm = id.ident == FlowLine::Inflows || id.ident == FlowLine::Outflows;
    return TTreeFamily::FindItem(isInNoForm ? ItemId::of(FlowEdition::Data, id.ident) : id);
}

TDataFactFlowItem *TFactInputFlowFamily::dataRow(int ident) const
{
    return dynamic_cast<TDataFactFlowItem *>(TTreeFamily::FindItem(ItemId::of(FlowEdition::Data, ident)));
}

TCustomFactFlowItem *TFactInputFlowFamily::line(int edition, int ident) const
{
    return dynamic_cast<TCustomFactFlowItem *>(TTreeFamily::FindItem(ItemId::of(edition, ident)));
}

std::vector<TCustomFactFlowItem *> TFactInputFlowFamily::lines() const
{
    std::vector<TCustomFactFlowItem *> found;
    for (TVyrItem *row : displayOrder()) {
        if (auto *one = dynamic_cast<TCustomFactFlowItem *>(row))
            found.push_back(one);
    }
    return found;
}

std::vector<TCustomFactFlowItem *> TFactInputFlowFamily::laterLines(const TCustomFactFlowItem &row) const
{
    std::vector<TCustomFactFlowItem *> found;
    for (const FlowFormEdition &edition : m_editions) {
        if (auto *same = edition.code > row.GetGroupNo() ? line(edition.code, row.GetIdentNo()) : nullptr)
            found.push_back(same);
    }
    return found;
}

TCustomFactFlowItem *TFactInputFlowFamily::FindRowByCode(int edition, int code) const
{
    for (TCustomFactFlowItem *row : lines()) {
        if (code != 0 && row->Code == code && row->GetGroupNo() == edition)
            return row;
    }
    return nullptr;
}

// Amounts

Fixed TFactInputFlowFamily::amount(int ident, int period, int column) const
{
    const TDataFactFlowItem *data = dataRow(ident);
    return data ? data->GetData(period, column) : Fixed();
}

bool TFactInputFlowFamily::changesCash(int period, int column) const
{
    return IsColumnFilled(period, column) || amount(FlowLine::ExchangeDifferences, period, column) != Fixed();
}

bool TFactInputFlowFamily::isReported(int period, int column) const
{
    return changesCash(period, column) || amount(FlowLine::Closing, period, column) != Fixed();
}

bool TFactInputFlowFamily::isBlank(int period, int column) const
{
    const bool hasOpening = openingPeriod(period) == period && amount(FlowLine::Opening, period, column) != Fixed();
    return !hasOpening && !isReported(period, column);
}

int TFactInputFlowFamily::lastFilledBefore(int period, int column) const
{
    do
        --period;
    while (period >= GetFirstEvaluatedPeriod() && isBlank(period, column));
    return period;
}

bool TFactInputFlowFamily::goesOn(int period, int column) const
{
    return openingPeriod(period) == period && lastFilledBefore(period, column) >= GetFirstEvaluatedPeriod();
}

Fixed TFactInputFlowFamily::openingOf(PeriodRange periods, int column) const
{
    while (periods.from < periods.to && isBlank(periods.from, column))
        ++periods.from;
    return amount(FlowLine::Opening, periods.from, column);
}

Fixed TFactInputFlowFamily::expectedOpening(int period, int column) const
{
    const int last = lastFilledBefore(period, column);
    if (last < GetFirstEvaluatedPeriod())
        return {};
    if (!isReported(last, column))
        return amount(FlowLine::Opening, last, column);
    const bool withExchange = GetFormEdition(last) < FlowEdition::Form2011;
    return amount(FlowLine::Closing, last, column)
        + (withExchange ? amount(FlowLine::ExchangeDifferences, last, column) : Fixed());
}

Fixed TFactInputFlowFamily::expectedClosing(int period, int column) const
{
    const bool withExchange = GetFormEdition(period) >= FlowEdition::Form2011;
    return amount(FlowLine::Opening, openingPeriod(period), column) + amount(FlowLine::NetFlow, period, column)
        + (withExchange ? amount(FlowLine::ExchangeDifferences, period, column) : Fixed());
}

bool TFactInputFlowFamily::IsColumnFilled(int period, int column) const
{
    const TCustomFactFlowItem *netFlow = GetFlowRootRow(period);
    return netFlow && netFlow->holdsAmount(period, column);
}

bool TFactInputFlowFamily::hasFlows(int period, int column) const
{
    return std::ranges::any_of(rows(), [=](const TVyrItem *row) {
        const auto *data = dynamic_cast<const TDataFactFlowItem *>(row);
        return data && data->isFlow() && data->value(period, column) != Fixed();
    });
}

bool TFactInputFlowFamily::HasItemThat(int period) const
{
    const TCustomFactFlowItem *top = m_autoCalc ? GetFlowRootRow(period) : GetEditionRoot(period);
    return top && (top->holdsAmount(period, FlowCode::Reported) || top->holdsAmount(period, FlowCode::YearBefore));
}

// That of a year is entered.
void TFactInputFlowFamily::openReport(int period, int column)
{
    if (!m_cumulative)
        ensureData(FlowLine::Opening).store(period, column, expectedOpening(period, column));
}

// Switches

void TFactInputFlowFamily::SetCumulative(bool cumulative)
{
    if (cumulative == m_cumulative)
        return;
    if (!m_autoCalc)
        moveEarlierDifferences(!cumulative);
    convertFlows(cumulative);
    m_cumulative = cumulative;
    if (cumulative)
        openYears();
    else
        openWithLastBalance();
    switched();
}

// All are worked out before the first is stored: each depends on what the report holds in other periods. One that is
// still to be filled in stays so; one in which nothing has flowed still has what came before it in its year.
void TFactInputFlowFamily::convertFlows(bool cumulative)
{
    struct Flow {
        TDataFactFlowItem &data;
        int period, column;
        Fixed amount;
    };
    std::vector<Flow> flows;
    for (int period : PeriodRange{1, variant()->periods().lastIndex()}) {
        for (int column : FlowCode::columns) {
            if (!hasFlows(period, column) && !(cumulative && isReported(period, column)))
                continue;
            for (TVyrItem *row : rows()) {
                if (auto *data = dynamic_cast<TDataFactFlowItem *>(row))
                    flows.push_back({*data, period, column,
                        cumulative ? data->sinceYearStart(period, column) : data->ofPeriod(period, column)});
            }
        }
    }
    for (const Flow &flow : flows)
        flow.data.store(flow.period, flow.column, flow.amount);
}

// The form of 2003 leaves the exchange differences of its time out of the closing balance. Those of the year's earlier
// periods belong to it when each period stands for itself.
void TFactInputFlowFamily::moveEarlierDifferences(bool intoBalances)
{
    const TDataFactFlowItem &differences = ensureData(FlowLine::ExchangeDifferences);
    TDataFactFlowItem &closing = ensureData(FlowLine::Closing);
    for (int period : PeriodRange{1, closing.lastPeriod()}) {
        for (int column : FlowCode::columns) {
            const Fixed balance = closing.GetData(period, column);
            if (startsYear(period) || GetFormEdition(period) >= FlowEdition::Form2011 || balance == Fixed())
                continue;
            const Fixed earlier = differences.sinceYearStart(period - 1, column);
            closing.store(period, column, intoBalances ? balance + earlier : balance - earlier);
        }
    }
}

void TFactInputFlowFamily::openWithLastBalance()
{
    TDataFactFlowItem &opening = ensureData(FlowLine::Opening);
    for (int period : PeriodRange{GetFirstEvaluatedPeriod() + 1, opening.lastPeriod()}) {
        for (int column : FlowCode::columns) {
            if (!startsYear(period) && !isBlank(period, column))
                opening.store(period, column, expectedOpening(period, column));
        }
    }
}

// The year's balance stands in its first period, even if the reports begin with a later one.
void TFactInputFlowFamily::openYears()
{
    TDataFactFlowItem &opening = ensureData(FlowLine::Opening);
    for (int period : PeriodRange{GetFirstEvaluatedPeriod(), opening.lastPeriod()}) {
        for (int column : FlowCode::columns)
            opening.store(openingPeriod(period), column, openingOf({openingPeriod(period), period}, column));
    }
}

void TFactInputFlowFamily::SetAutoCalc(bool on)
{
    if (std::exchange(m_autoCalc, on) != on)
        switched();
}

void TFactInputFlowFamily::switched() { variant()->rowChanged(ensureData(FlowLine::NetFlow), 0); }

bool TFactInputFlowFamily::handle(VmMessage &message)
{
    const int *edition = std::get_if<int>(&message.arg);
    if (message.id == Vm::SetInputItem && edition)
        m_pendingEdition = *edition;
    else if (message.id == Vm::RemoveMarkedRows)
        RemoveMarkedRows();
    else
        return false;
    return true;
}

// Changes of the rows

ItemId TFactInputFlowFamily::NextIdentNo(int group) const
{
    return ItemId::of(group, std::max(int(TTreeFamily::NextIdentNo(0).ident), FlowLine::FirstOfUser + 1));
}

TDataFactFlowItem &TFactInputFlowFamily::ensureData(int ident, const QString &name)
{
    if (TDataFactFlowItem *present = dataRow(ident))
        return *present;
    return addRow<TDataFactFlowItem>(
        TDataFactFlowItem::ClassName, {.id = ItemId::of(FlowEdition::Data, ident), .name = name});
}

TCustomFactFlowItem &TFactInputFlowFamily::createLine(
    const TCustomFactFlowItem &pattern, ItemId id, TCustomFactFlowItem *parent)
{
    ItemParams params;
    pattern.AskParam(params);
    params.id = id;
    auto &row = addRow<TCustomFactFlowItem>(pattern.className(), params);
    row.SetParent(parent);
    if (pattern.LinkNumber() > 0)
        row.SetLinkNumber(pattern.LinkNumber());
    if (!row.isHeading())
        ensureData(id.ident, row.GetName());
    return row;
}

TCustomFactFlowItem &TFactInputFlowFamily::addUserRow(TCustomFactFlowItem &parent, const QString &name, int code)
{
    const ItemId id = NextIdentNo(parent.GetGroupNo());
    auto &row = addRow<TCustomFactFlowItem>(
        TCustomFactFlowItem::EnteredClass, {.id = id, .name = name, .flags = EcoSet{FlowFlag::OfUser}});
    row.SetEcoFlags({FlowFlag::Outflow}, parent.isOutflow());
    row.Code = code;
    ensureData(id.ident, name);
    row.SetParent(&parent);
    parent.keepOtherLast();
    if (m_autoCalc && parent.LiveChildCount() == 1) // the new total keeps its amounts
        parent.AssignValues(row);
    CopyRowToLaterEditions(row, m_autoCalc);
    Reorder();
    return row;
}

void TFactInputFlowFamily::CopyRowToLaterEditions(const TCustomFactFlowItem &row, bool withValues)
{
    for (TCustomFactFlowItem *parent : laterLines(*row.parentLine())) {
        if (parent->HasEcoFlag(FlowFlag::OfUser) && !parent->branches().empty())
            parent = static_cast<TCustomFactFlowItem *>(parent->branches().back());
        if (parent->HasEcoFlag(FlowFlag::OfUser) || line(parent->GetGroupNo(), row.GetIdentNo()))
            continue;
        TCustomFactFlowItem &copy = createLine(row, ItemId::of(parent->GetGroupNo(), row.GetIdentNo()), parent);
        if (withValues && parent->branches().size() == 1)
            parent->AssignValues(copy);
        parent->keepOtherLast();
    }
}

void TFactInputFlowFamily::copyUserRowsToLaterEditions()
{
    for (const TCustomFactFlowItem *row : lines()) {
        if (!row->IsStandard() && row->parent())
            CopyRowToLaterEditions(*row, false);
    }
    Reorder();
}

DeletedData TFactInputFlowFamily::dataIfDeleted(const TCustomFactFlowItem &row)
{
    for (int period : row.periods()) {
        for (int column : FlowCode::columns) {
            if (row.GetData(period, column) != Fixed())
                return lineOfLastPart(row) ? DeletedData::Choice : DeletedData::Go;
        }
    }
    return DeletedData::None;
}

void TFactInputFlowFamily::deleteRow(TCustomFactFlowItem &row, DeletedData answer)
{
    TCustomFactFlowItem *const above = answer == DeletedData::Stay ? nullptr : lineOfLastPart(row);
    std::vector<FollowingTotals> totals;
    for (int period : row.periods()) {
        for (int column : FlowCode::columns) {
            const Fixed amount = row.GetData(period, column);
            if (amount == Fixed())
                continue;
            totals.emplace_back(row, period, column);
            row.put(period, column, Fixed());
            if (above && above->GetData(period, column) == amount) // else it was reported by itself, and stays
                above->put(period, column, Fixed());
        }
    }
    if (row.IsStandard())
        row.SetDeleted(true);
    else
        Remove(row);
    for (const FollowingTotals &following : totals)
        following.update();
    dropUnusedData();
}

// A quantity of the user ends with the last of its lines.
void TFactInputFlowFamily::dropUnusedData()
{
    const std::vector<TCustomFactFlowItem *> all = lines();
    for (TVyrItem *row : rows()) {
        const auto shows = [row](const TVyrItem *one) { return one->GetIdentNo() == row->GetIdentNo(); };
        if (!row->IsStandard() && std::ranges::none_of(all, shows))
            Remove(*row);
    }
}

void TFactInputFlowFamily::Reorder()
{
    int order = 0;
    for (TVyrItem *row : displayOrder())
        row->setOrder(++order);
}

// Takes the editions that the variant needs and lacks. Every quantity gets its data row, whatever the editions.
void TFactInputFlowFamily::DoCreateItems()
{
    const auto *forms = dynamic_cast<const TGlbFactInpFlowFamily *>(variant()->family(TGlbFactInpFlowFamily::Number));
    if (!forms)
        return;
    m_editions = forms->dateRecords();
    std::vector<int> lacking;
    for (const FlowFormEdition &edition : m_editions) {
        if (IsEditionInUse(edition.code) && !line(edition.code, FlowLine::Root))
            lacking.push_back(edition.code);
    }
    if (lacking.empty())
        return;
    for (const TVyrItem *row : forms->rows()) { // each stands behind its parent
        const auto &pattern = dynamic_cast<const TCustomFactFlowItem &>(*row);
        if (std::ranges::count(lacking, pattern.GetGroupNo()) > 0)
            createLine(pattern, pattern.id(), line(pattern.parentId().group, pattern.parentId().ident));
        else if (!pattern.isHeading())
            ensureData(pattern.GetIdentNo(), pattern.GetName());
    }
    copyUserRowsToLaterEditions();
}

void TFactInputFlowFamily::Parse()
{
    for (const StdRow &sum : flowSums)
        ensureRow(sum);
    TTreeFamily::Parse();
    DoCreateItems(); // the variant may have been moved in time
    if (m_pendingEdition != 0)
        convertEdition(std::exchange(m_pendingEdition, 0));
    // The form of 2011 has this line only for the amounts of old files.
    if (TCustomFactFlowItem *other = line(FlowEdition::Form2011, FlowLine::OtherReceipts);
        other && other->IsDeleted() && other->branches().empty())
        Remove(*other);
}
