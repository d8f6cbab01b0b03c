#include "FactInputFlowFamily.h"

#include "base/periods/PeriodCaption.h"
#include "model/economy/CalendarPoints.h"
#include "model/problems/ProblemTable.h"

using namespace Qt::StringLiterals;

// The evaluation of the cash-flow report: its automatic totals, and its checks against itself.

namespace {

void sumAutoTotals(TCustomFactFlowItem &row, int period)
{
    for (TCustomFactFlowItem *part : row.parts())
        sumAutoTotals(*part, period);
    if (row.IsAutoTotal() && !row.branches().empty())
        row.SumChildren({period, period});
}

// One column of the report of one period. A column without any flow has not been entered yet, and is not checked.
class FlowCheck {
public:
    FlowCheck(TFactInputFlowFamily &report, int period, int column) :
        m_report(report),
        m_period(period),
        m_column(column),
        m_date(dateOf(period)),
        m_unit(report.variant()->GetMoneyUnitCaption().toLower()),
        m_word(column == FlowCode::Reported ? u"отчетный"_s : u"аналогичный"_s),
        m_yearAgo(comparedPeriod())
    {
    }

    void run()
    {
        checkRow(*m_report.GetFlowRootRow(m_period));
        if (m_report.AutoCalc()) {
            const bool isCarried = m_period < m_report.variant()->periods().lastIndex();
            return checkBalance(FlowLine::Closing, amount(FlowLine::Closing) + (isCarried ? exchange() : Fixed()));
        }
        if (m_report.openingPeriod(m_period) == m_period) {
            checkBalance(FlowLine::Opening, amount(FlowLine::Opening));
            checkOpening();
        }
        checkClosing();
        checkBalance(FlowLine::Closing, amount(FlowLine::Closing));
    }

private:
    QString dateOf(int period) const { return DateToText(m_report.variant()->periods().GetDate(period)); }
    Fixed scaled(Fixed value) const { return value.inUnits(m_report.variant()->GetScaleValue()); }
    Fixed amount(int ident) const { return m_report.amount(ident, m_period, m_column); }
    Fixed exchange() const { return amount(FlowLine::ExchangeDifferences); }
    QString nameOf(int ident) const
    {
        const TCustomFactFlowItem *row = m_report.lineAt(m_period, ident);
        return row ? row->GetName() : QString();
    }

    // The period whose report this column repeats, if that is filled, covers the same months and has the same form.
    std::optional<int> comparedPeriod() const
    {
        const TDateManager &dates = m_report.variant()->periods();
        const int earlier = m_period - periodsPerYear(dates.kind());
        const bool areSameMonths = earlier > 0 || m_report.GetCumulative() || periodsBeforeStart(dates) == 1;
        const bool repeats = m_column == FlowCode::YearBefore && areSameMonths
            && earlier >= m_report.GetFirstEvaluatedPeriod()
            && m_report.GetFormEdition(earlier) == m_report.GetFormEdition(m_period)
            && m_report.IsColumnFilled(earlier, FlowCode::Reported);
        return repeats ? std::optional(earlier) : std::nullopt;
    }

    void checkRow(TCustomFactFlowItem &row)
    {
        const std::vector<TCustomFactFlowItem *> parts = row.parts();
        for (TCustomFactFlowItem *part : parts)
            checkRow(*part);
        if (!row.IsAutoTotal() && !parts.empty())
            checkTotal(row);
        if (!row.IsAutoTotal() && !row.HasEcoFlag(FlowFlag::Result)) // a net flow may be negative
            checkSign(row);
        if (m_yearAgo && row.HasEcoFlag(FlowFlag::Official) && !row.HasEcoFlag(FlowFlag::Hidden)
            && row.GetData(m_period, m_column) != row.GetData(*m_yearAgo, FlowCode::Reported))
            row.AddWarning(m_period, Problem::CashFlowDiffersFromYearBefore, row.GetName(), m_date, dateOf(*m_yearAgo));
    }

    void checkTotal(TCustomFactFlowItem &row)
    {
        const Fixed own = scaled(row.GetData(m_period, m_column)), sum = scaled(row.workedOut(m_period, m_column));
        if (own > sum)
            row.AddError(m_period, Problem::FlowTotalAboveParts, row.GetName(), m_date, own - sum, m_unit, m_word);
        else if (own < sum)
            row.AddError(
                m_period, Problem::FlowTotalBelowParts, row.GetName(), m_date, own, m_unit, sum, m_unit, m_word);
    }

    void checkSign(TCustomFactFlowItem &row)
    {
        if (!row.LinkHost() || row.LinkHost()->ofPeriod(m_period, m_column) >= Fixed())
            return;
        if (m_report.GetCumulative())
            row.AddWarning(m_period, Problem::FlowNegativeSinceLastReport, row.GetName(), m_date, m_word);
        else
            row.AddWarning(m_period, Problem::FlowNegative, row.GetName(), m_date, m_word);
    }

    void checkBalance(int ident, Fixed balance)
    {
        if (balance < Fixed())
            m_report.AddWarning(m_period, Problem::CashNegative, m_date, nameOf(ident).toLower(), m_word);
    }

    // In the form of 2011 the closing balance before should hold the exchange differences, but some reports leave them
    // out.
    void checkOpening()
    {
        const int before = m_period - 1;
        if (before < m_report.GetFirstEvaluatedPeriod() || m_report.isBlank(before, m_column))
            return;
        const bool mayLeaveOut = m_report.GetFormEdition(before) >= FlowEdition::Form2011;
        const Fixed leftOut = mayLeaveOut ? m_report.amount(FlowLine::ExchangeDifferences, before, m_column) : Fixed();
        const Fixed balance = m_report.expectedOpening(m_period, m_column);
        const Fixed opening = scaled(amount(FlowLine::Opening)), expected = scaled(balance),
                    withDifferences = scaled(balance + leftOut);
        if (opening != expected && opening != withDifferences)
            m_report.AddError(m_period, Problem::OpeningCashDiffers, m_date, nameOf(FlowLine::Opening).toLower(),
                opening, m_unit, expected, m_unit, m_word);
    }

    void checkClosing()
    {
        const Fixed closing = amount(FlowLine::Closing),
                    opening = m_report.amount(FlowLine::Opening, m_report.openingPeriod(m_period), m_column);
        if (scaled(closing - opening - amount(FlowLine::NetFlow)) == Fixed())
            return;
        const Fixed excess = scaled(closing - m_report.expectedClosing(m_period, m_column));
        const QString first = nameOf(FlowLine::Opening), second = nameOf(FlowLine::NetFlow);
        if (excess > Fixed())
            m_report.AddError(m_period, Problem::ClosingCashTooHigh, m_date, first, second, excess, m_unit, m_word);
        else if (excess < Fixed())
            m_report.AddError(
                m_period, Problem::ClosingCashTooLow, m_date, first, second, Fixed() - excess, m_unit, m_word);
    }

    TFactInputFlowFamily &m_report;
    const int m_period, m_column;
    const QString m_date, m_unit, m_word;
    const std::optional<int> m_yearAgo;
};

} // namespace

void TFactInputFlowFamily::Evaluate(int from, int to)
{
    const auto isOutdated = [from](const TErrorItem &problem) { return problem.DateIndex >= from; };
    errors.DeleteIf(isOutdated);
    warnings.DeleteIf(isOutdated);
    for (int period : PeriodRange{std::max(from, GetFirstEvaluatedPeriod()), to}) {
        TCustomFactFlowItem *netFlow = GetFlowRootRow(period);
        if (!netFlow)
            continue;
        sumAutoTotals(*netFlow, period);
        for (int column : FlowCode::columns) {
            if (m_autoCalc)
                carryBalances(period, column);
            if (IsColumnFilled(period, column))
                FlowCheck(*this, period, column).run();
        }
    }
}

// The exchange differences of a period change the cash between its end and the start of the next one.
void TFactInputFlowFamily::carryBalances(int period, int column)
{
    const int start = openingPeriod(period);
    const TDataFactFlowItem &differences = ensureData(FlowLine::ExchangeDifferences);
    const TDataFactFlowItem &netFlow = ensureData(FlowLine::NetFlow);
    const Fixed flow = m_cumulative ? netFlow.sinceYearStart(period, column) : netFlow.GetData(period, column);
    const Fixed closing =
        amount(FlowLine::Opening, start, column) + flow + differences.GetSum(column, start, period - 1);
    ensureData(FlowLine::Closing).store(period, column, closing);
    ensureData(FlowLine::Opening).store(period + 1, column, closing + differences.GetData(period, column));
}
