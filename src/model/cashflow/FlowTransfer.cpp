#include "FactInputFlowFamily.h"

#include "model/economy/CalendarPoints.h"
#include "model/rows/CopyPeriods.h"

#include <map>

// The cash-flow report goes into another variant, whose periods and year-to-date switch may differ.

namespace {

// By the calendar: if the target hides its period 0, that still takes the months before the variant, and period 1 only
// its own.
bool opensYear(const TFactInputFlowFamily &target, int period)
{
    return period == 0 || startsYear(target.variant()->periods(), period);
}

// The periods of the source that a report of the target covers. It ends on the same day as the last of them.
PeriodRange coveredPeriods(const TFactInputFlowFamily &source, const TFactInputFlowFamily &target, SamePeriod same)
{
    const int yearStart = source.firstOfYear(same.source);
    if (target.GetCumulative() || opensYear(target, same.target))
        return {yearStart, same.source};
    const QDate start = target.variant()->periods().GetDate(same.target - 1);
    return {std::max(source.variant()->periods().IndexOf(start).value_or(-1) + 1, yearStart), same.source};
}

Fixed transferredFlow(const TDataFactFlowItem &data, PeriodRange covered, int column)
{
    const auto &source = static_cast<const TFactInputFlowFamily &>(*data.GetFamily());
    if (source.GetCumulative() && !source.hasFlows(covered.to, column)) // a report that is still to be filled in
        return {};
    const bool startsYear = covered.from == source.firstOfYear(covered.to);
    return data.sinceYearStart(covered.to, column)
        - (startsYear ? Fixed() : data.sinceYearStart(covered.from - 1, column));
}

// The balance with which these periods open. A report since the start of the year has that of the year.
Fixed openingBalance(const TFactInputFlowFamily &source, PeriodRange covered, int column)
{
    if (!source.GetCumulative())
        return source.openingOf(covered, column);
    const int opening = source.openingPeriod(covered.to);
    return opening >= covered.from ? source.amount(FlowLine::Opening, opening, column)
                                   : source.expectedOpening(covered.from, column);
}

// A variant that starts inside a year begins with what has been reported of it, even if the last reports are missing.
PeriodRange reportedBefore(const TFactInputFlowFamily &source, PeriodRange covered, int column)
{
    while (covered.to > covered.from && !source.isReported(covered.to, column))
        --covered.to;
    return covered;
}

// True if any amount is not 0.
bool transferAmounts(const TDataFactFlowItem &source, TDataFactFlowItem &target, std::span<const SamePeriod> periods)
{
    const auto &report = static_cast<const TFactInputFlowFamily &>(*source.GetFamily());
    const auto &copy = static_cast<const TFactInputFlowFamily &>(*target.GetFamily());
    const bool isOpening = source.GetIdentNo() == FlowLine::Opening;
    bool any = false;
    std::array<int, std::size(FlowCode::columns)> opened{-1, -1}; // the last report with an opening balance of its own
    for (const SamePeriod &same : periods) {
        const PeriodRange covered = coveredPeriods(report, copy, same);
        const int place = isOpening ? copy.openingPeriod(same.target) : same.target;
        const bool isBeforeStart = same.target == 0 && !opensYear(copy, 1);
        for (int column : FlowCode::columns) {
            const PeriodRange reported = isBeforeStart ? reportedBefore(report, covered, column) : covered;
            const Fixed amount = isOpening ? openingBalance(report, covered, column)
                : source.isFlow()          ? transferredFlow(source, reported, column)
                                           : source.GetData(reported.to, column);
            int &own = opened[std::size_t(column)];
            if (place == same.target && amount != Fixed())
                own = place;
            else if (place == own) // the later ones repeat it, or have another while the first one was hidden
                continue;
            target.store(place, column, amount);
            any |= amount != Fixed();
        }
    }
    return any;
}

std::vector<SamePeriod> joinedPeriods(const TVyrItem &source, const TVyrItem &target, std::span<const QDate> dates)
{
    const TDateManager &own = target.variant()->periods();
    std::vector<SamePeriod> periods = samePeriods(source, target);
    std::erase_if(periods, [&](const SamePeriod &same) {
        const bool comesWithFirst = same.source == 0 && same.target == 0;
        return std::ranges::count(dates, own.GetDate(comesWithFirst ? 1 : same.target)) == 0;
    });
    return periods;
}

} // namespace

void TFactInputFlowFamily::CloneTo(TFamily &target) const
{
    auto &copy = static_cast<TFactInputFlowFamily &>(target);
    const UpdateLock lock(copy);
    copy.m_cumulative = m_cumulative;
    copy.m_autoCalc = m_autoCalc;
    const std::vector<TCustomFactFlowItem *> own = lines();
    int order = 0;
    for (const TCustomFactFlowItem *row : own) {
        TCustomFactFlowItem *same = copy.line(row->GetGroupNo(), row->GetIdentNo());
        if (auto *parent = copy.line(row->parentId().group, row->parentId().ident); !same && parent)
            same = &copy.createLine(*row, row->id(), parent);
        if (same) {
            row->CloneTo(*same);
            same->setOrder(++order);
        }
    }
    for (TCustomFactFlowItem *row : copy.lines())
        row->sortBranches();

    // Rows of the user go on into an edition that only the copy has, even if it lacks their own.
    for (const TCustomFactFlowItem *row : own) {
        const bool isLastEdition = row->GetGroupNo() == GetFormEdition(variant()->periods().lastIndex());
        if (isLastEdition && !row->IsStandard() && row->parent())
            copy.CopyRowToLaterEditions(*row, false);
    }
    copy.Reorder();

    for (const TVyrItem *row : rows()) {
        const auto *data = dynamic_cast<const TDataFactFlowItem *>(row);
        if (TDataFactFlowItem *same = data ? copy.dataRow(data->GetIdentNo()) : nullptr)
            transferAmounts(*data, *same, samePeriods(*data, *same));
    }
}

// Finds or makes the line into which a row of another variant goes. Null when its edition is not in use here.
TCustomFactFlowItem *TFactInputFlowFamily::joinedLine(const TCustomFactFlowItem &source, int ident)
{
    if (TCustomFactFlowItem *present = line(source.GetGroupNo(), ident))
        return present;
    TCustomFactFlowItem *parent = line(source.parentId().group, source.parentId().ident);
    if (!parent)
        return nullptr;
    parent->SetDeleted(false);
    return &createLine(source, ItemId::of(source.GetGroupNo(), ident), parent);
}

void TFactInputFlowFamily::JoinTo(TFamily &target, const JoinRecord &what) const
{
    requireSameClass(target);
    auto &whole = static_cast<TFactInputFlowFamily &>(target);
    whole.SetAutoCalc(whole.m_autoCalc && m_autoCalc);
    std::map<int, int> userIdents; // here and there; the same in all editions
    int freeIdent = whole.NextIdentNo(0).ident;
    for (const TTwoItemStruct &pair : what.rows) {
        if (pair.destination.ident >= FlowLine::FirstOfUser)
            userIdents.emplace(pair.source.ident, pair.destination.ident);
        freeIdent = std::max(freeIdent, pair.destination.ident + 1);
    }
    for (const TCustomFactFlowItem *row : lines()) {
        if (!row->carriesValues() || !row->LinkHost())
            continue;
        int ident = row->GetIdentNo();
        if (!row->IsStandard())
            ident = userIdents.contains(ident) ? userIdents[ident] : (userIdents[ident] = freeIdent++);
        TCustomFactFlowItem *same = whole.joinedLine(*row, ident);
        if (!same || !same->LinkHost())
            continue;
        std::vector<SamePeriod> periods = joinedPeriods(*row, *same, what.dates);
        std::erase_if(periods, [own = row->periods()](const SamePeriod &one) { return !own.contains(one.source); });
        if (transferAmounts(*row->LinkHost(), *same->LinkHost(), periods))
            same->SetDeleted(false);
    }
    whole.Reorder();
}
