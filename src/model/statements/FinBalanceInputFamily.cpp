#include "FinBalanceInputFamily.h"

#include "base/periods/PeriodCaption.h"
#include "model/names/StatementRows.h"

namespace {

constexpr int SidesDiffer = 10001, YearStartDiffers = 21001; // problems

} // namespace

TFinLocalInpItem *TFinBalanceInputFamily::total(FinFlag::Element side, int period) const
{
    for (TVyrItem *item : rows()) {
        auto *row = static_cast<TFinLocalInpItem *>(item);
        if (!row->GetFinItemName(period).isEmpty() && row->hasFlag(period, side))
            return row;
    }
    return nullptr;
}

void TFinBalanceInputFamily::adopt(int before, int after, int period, int column)
{
    using namespace BalanceLine;
    const auto move = [&](int from, int to) {
        inputRow(to)->store(period, column, inputRow(from)->value(period, column));
        inputRow(from)->store(period, column, Fixed());
    };
    if (before < FormEdition::Form2000 && after >= FormEdition::Form2000) {
        move(OldLoss, OldLossSince2000);
        move(CurrentLoss, CurrentLossSince2000);
    } else if (before >= FormEdition::Form2000 && after < FormEdition::Form2000) {
        move(OldLossSince2000, OldLoss);
        move(CurrentLossSince2000, CurrentLoss);
    }
    // From 2011 on construction in progress is a part of the other non-current assets. It stays in its old row too.
    if ((before < FormEdition::Form2011) == (after < FormEdition::Form2011))
        return;
    TFinLocalInpItem &others = *inputRow(OtherNonCurrent);
    const Fixed construction = inputRow(Construction)->value(period, column), known = others.value(period, column);
    if (after >= FormEdition::Form2011)
        inputRow(ConstructionSince2011)->store(period, column, construction);
    others.SetData(period, column, after >= FormEdition::Form2011 ? known + construction : known - construction);
}

void TFinBalanceInputFamily::check(PeriodRange periods)
{
    const auto isChecked = [&](const TErrorItem &problem) { return periods.contains(problem.DateIndex); };
    errors.DeleteIf(isChecked);
    warnings.DeleteIf(isChecked);
    const TDateManager &dates = variant()->periods();
    const auto lastDay = [&](int period) { return DateToText(dates.GetDate(period)); };
    for (int period : periods) {
        TFinLocalInpItem *assets = total(FinFlag::Assets, period);
        const TFinLocalInpItem *liabilities = total(FinFlag::Liabilities, period);
        if (!assets || !liabilities)
            continue;
        const Fixed difference = assets->value(period, 0) - liabilities->value(period, 0);
        if (difference != Fixed()) {
            const Fixed shown = std::max(difference, Fixed() - difference).inUnits(variant()->GetScaleValue());
            assets->AddError(period, SidesDiffer, lastDay(period), shown, variant()->GetMoneyUnitCaption());
        }
        const QDate yearBegan(dates.GetDate(period).addDays(-1).year(), 1, 1);
        const int before = dates.IndexOf(yearBegan).value_or(-1); // the period that ended the year before
        compare(period, before, [&](TFinLocalInpItem &row) {
            row.AddWarning(period, YearStartDiffers, row.GetFinItemName(period), lastDay(period), lastDay(before));
        });
    }
}
