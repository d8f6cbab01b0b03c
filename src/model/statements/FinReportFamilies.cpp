#include "FinReportFamilies.h"

#include "ReportYears.h"

#include "base/periods/PeriodCaption.h"
#include "model/names/CostRows.h"
#include "model/names/StatementRows.h"
#include "model/problems/ProblemTable.h"

namespace {

constexpr int PeriodsCost = 100; // value code of a cost row: what belongs to the sales of the period
constexpr int EconomicGroups = 100; // the addition finds economic rows under their group plus this

} // namespace

void TFinReportInputFamily::check(PeriodRange periods)
{
    warnings.DeleteIf([&](const TErrorItem &problem) { return periods.contains(problem.DateIndex); });
    const TDateManager &dates = variant()->periods();
    const auto lastDay = [&](int period) { return DateToText(dates.GetDate(period)); };
    for (int period : periods) {
        const int yearAgo = dates.IndexOf(dates.GetDate(period).addYears(-1)).value_or(-1);
        if (yearAgo < firstReport(*variant()))
            continue;
        compare(period, yearAgo, [&](TFinLocalInpItem &row) {
            row.AddWarning(period, Problem::ReportDiffersFromYearBefore, row.GetFinItemName(period), lastDay(period),
                lastDay(yearAgo));
        });
    }
}

void TFinReportInputFamily::CloneTo(TFamily &target) const
{
    TFinLocalInFamily::CloneTo(target);
    static_cast<TFinReportInputFamily &>(target).autoCalc = autoCalc;
}

void TFinReportInputFamily::SaveHeadToStream(TagWriter &writer) const
{
    TFinLocalInFamily::SaveHeadToStream(writer);
    if (autoCalc) // most files don't have the field
        writer.WriteBoolean(true);
}

void TFinReportInputFamily::LoadHeadFromStream(TagReader &reader)
{
    TFinLocalInFamily::LoadHeadFromStream(reader);
    const qsizetype end = reader.position();
    autoCalc = reader.ReadValue() == Tag::True;
    if (!autoCalc)
        reader.goBackTo(end);
}

void TFinReportAddInputFamily::setAutoDepreciation(bool on)
{
    if (std::exchange(m_autoDepreciation, on) == on)
        return;
    variant()->SetDataChanged(true);
    if (on)
        variant()->rowChanged(*inputRow(Depreciation), 0);
}

TVyrItem *TFinReportAddInputFamily::FindItem(ItemId id) const
{
    if (id.group == EconomicGroups)
        return variant()->findRow(CostRow::OverheadWages.in(Family::Totals));
    if (id.group > EconomicGroups && id.group <= 2 * EconomicGroups)
        return variant()->findRow({Family::Totals, id.group - EconomicGroups, id.ident / 10});
    return TFinLocalInFamily::FindItem(id);
}

void TFinReportAddInputFamily::Evaluate(int from, int to)
{
    TFinLocalInFamily::Evaluate(from, to);
    const TVyrItem *source =
        m_autoDepreciation ? variant()->findRow(CostRow::Depreciation.in(Family::Totals)) : nullptr;
    TFinLocalInpItem *sum = inputRow(Depreciation);
    for (int period = std::max(from, 1); source && period <= to; ++period) { // what came before the variant is entered
        const Fixed before = startsYear(*variant(), period) ? Fixed() : sum->value(period - 1, 0);
        sum->store(period, 0, before + source->GetData(period, PeriodsCost));
    }
}

void TFinReportAddInputFamily::CloneTo(TFamily &target) const
{
    TFinLocalInFamily::CloneTo(target);
    static_cast<TFinReportAddInputFamily &>(target).m_autoDepreciation = m_autoDepreciation;
}

void TFinReportAddInputFamily::SaveHeadToStream(TagWriter &writer) const
{
    TFinLocalInFamily::SaveHeadToStream(writer);
    writer.WriteBoolean(m_autoDepreciation);
}

void TFinReportAddInputFamily::LoadHeadFromStream(TagReader &reader)
{
    TFinLocalInFamily::LoadHeadFromStream(reader);
    m_autoDepreciation = reader.ReadBoolean();
}

TVyrItem *TFinStocksInputFamily::FindItem(ItemId id) const
{
    return id.group == StatementGroup::ReportOutput ? variant()->findRow(id.in(Family::ReportOutput))
                                                    : TFinLocalInFamily::FindItem(id);
}
