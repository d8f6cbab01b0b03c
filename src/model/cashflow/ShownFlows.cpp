#include "FactInputFlowFamily.h"

#include "model/rows/ItemSums.h"
#include "model/variant/Project.h"

// The amounts of the cash-flow report as the analysis asks for them: by the display settings of the variant.

namespace {

class ShownFlow {
public:
    explicit ShownFlow(const TCustomFactFlowItem &row) :
        m_row(row), m_report(row.report()), m_project(static_cast<const TProject &>(*row.variant()))
    {
    }

    Fixed answer(int period, int code) const
    {
        switch (code) {
        case FlowCode::OfPeriod: return ofPeriod(period);
        case FlowCode::Shown: return shown(period);
        case FlowCode::ShownUnscaled: return is(Sort::Opening) ? opening(period) : Fixed();
        case FlowCode::Compared: return compared(period);
        default: return m_row.TVyrItem::GetData(period, code);
        }
    }

private:
    using Sort = TCustomFactFlowItem::Sort;
    enum Comparison { None, Difference, Growth, Ratio };
    enum Extreme { Smallest = 6, Largest = 7 }; // bases beside those of AnalysisSettings

    bool is(Sort sort) const { return m_row.sort() == sort; }
    int ratio() const { return m_project.GetLookUpRatio(); }
    PeriodKind shownKind() const { return m_project.lookUp().kind; }
    Fixed scaled(Fixed amount) const { return amount.inUnits(m_project.GetLookUpScaleValue()); }
    bool fromYearStart() const { return m_project.analysis.perPeriod == AnalysisSettings::SinceYearBegan; }

    Fixed ofPeriod(int period) const
    {
        if (is(Sort::Total) && shownKind() != m_project.periods().kind()) // the last shown period may be incomplete
            period = std::min(period, m_row.lastPeriod());
        return m_row.LinkHost()->ofPeriod(period, FlowCode::Reported)
            / Fixed::whole(m_project.GetDenominationFactor(period));
    }

    Fixed shown(int period) const
    {
        switch (m_row.sort()) {
        case Sort::Entered: return GetWeightedSum(m_row, FlowCode::OfPeriod, firstShownWith(period), period);
        case Sort::Total: return scaled(ofPeriod(period));
        case Sort::Opening: return scaled(opening(period));
        default: return {};
        }
    }

    int firstShownWith(int period) const
    {
        if (fromYearStart())
            return m_report.firstOfYear(period);
        return std::max(period - ratio() + 1, shownKind() == PeriodKind::Year ? firstReport(m_project) : 1);
    }

    Fixed opening(int period) const
    {
        const int first = std::max(
            m_report.GetFirstEvaluatedPeriod(), shownKind() == PeriodKind::Quarter && !fromYearStart() ? 1 : 0);
        if (period < first)
            return {};
        if (fromYearStart() && shownKind() != PeriodKind::Year && !m_project.storing) {
            if (period <= m_project.GetLookUpFromIndex())
                --period;
            else if (m_project.periods().GetDate(period - ratio()).month() != 1)
                return {};
        }
        return ofPeriod(std::max(period - ratio() + 1, first));
    }

    Fixed base(int period, int code) const
    {
        const int from = m_project.GetLookUpFromIndex(), to = m_project.GetLookUpToIndex();
        const auto at = [&](int other) { return other > 0 ? answer(other, code) : Fixed(); };
        switch (int(m_project.analysis.basis)) {
        case AnalysisSettings::FirstShown: return at(from);
        case AnalysisSettings::Previous: return at(period - ratio());
        case AnalysisSettings::Backwards: return at(period + m_project.analysis.GetBasicDataIdx(from) * ratio());
        case Smallest: return GetStepMin(m_row, code, from, to);
        case Largest: return GetStepMax(m_row, code, from, to);
        default: return {};
        }
    }

    Fixed compared(int period) const
    {
        const int comparison = m_project.analysis.type;
        if (is(Sort::Added) || (is(Sort::Opening) && fromYearStart() && comparison != None))
            return {};
        if (comparison == None)
            return shown(period);
        const bool isBalance = !is(Sort::Entered);
        const int code = isBalance ? FlowCode::OfPeriod : FlowCode::Shown;
        const Fixed now = answer(period, code), before = base(period, code);
        switch (comparison) {
        case Difference: return isBalance ? scaled(now - before) : now - before;
        case Ratio: return isBalance && before < Fixed() ? Fixed() : now / before;
        default: return CalcGrowthPercent(before, now, 0).value_or(Fixed());
        }
    }

    const TCustomFactFlowItem &m_row;
    const TFactInputFlowFamily &m_report;
    const TProject &m_project;
};

} // namespace

Fixed shownFlow(const TCustomFactFlowItem &row, int period, int code) { return ShownFlow(row).answer(period, code); }
