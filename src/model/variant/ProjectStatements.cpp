#include "ProjectStatements.h"

#include "Project.h"

#include "model/statements/FinLocalInFamily.h"

namespace {

enum { Balance = 104, Report = 105, Forecast = 108, ForecastReport = 109, IncomeAndExpenses = 127, Property = 128 };

const TFinLocalBaseFamily &statement(const TProject &variant, int fact, int simplified, int plan)
{
    const int number = !variant.GetIsFact() ? plan : variant.IsSimplifiedTax() ? simplified : fact;
    return dynamic_cast<const TFinLocalBaseFamily &>(*variant.family(number));
}

bool hasValue(const TFamily &family, int period)
{
    const auto rows = family.rows();
    return std::any_of(rows.begin(), rows.end(), [&](const TVyrItem *row) { return row->GetData(period, 0) != Fixed(); });
}

std::vector<int> formEditions(const TProject &variant)
{
    std::vector<int> editions;
    for (int period = 0; period <= variant.periods().lastIndex(); ++period)
        editions.push_back(variant.GetDateId(variant.periods().GetDate(period)));
    return editions;
}

} // namespace

bool IsBalanceEmpty(const TProject &variant, int period, int column)
{
    return statement(variant, Balance, Property, Forecast).isEmpty(period, column);
}

bool IsReportEmpty(const TProject &variant, int period, int column)
{
    return statement(variant, Report, IncomeAndExpenses, ForecastReport).isEmpty(period, column);
}

bool HasItemThat(const TProject &variant, int period)
{
    if (variant.GetIsFact())
        return hasValue(statement(variant, Balance, Property, Forecast), period);
    const auto families = variant.families();
    return std::any_of(families.begin(), families.end(), [&](const TFamily *family) { return hasValue(*family, period); });
}

bool hasUserStatementRows(const TProject &variant)
{
    const auto families = variant.families();
    return std::any_of(families.begin(), families.end(), [](const TFamily *family) {
        const auto *entered = dynamic_cast<const TFinLocalInFamily *>(family);
        return entered && entered->hasUserRows();
    });
}

void ShiftByMonths(TProject &variant, int months)
{
    const std::vector<int> before = formEditions(variant);
    variant.fromTime = variant.fromTime.addMonths(months);
    variant.toTime = variant.toTime.addMonths(months);
    variant.InitPeriods();
    for (TFamily *family : variant.families())
        family->periodsChanged();
    variant.secondary = true;
    variant.Init();
    variant.SetDataChanged(true);

    const std::vector<int> after = formEditions(variant);
    const struct { int first; void (TFinLocalInFamily::*change)(int from, int to); } formChanges[] = {
        {FormEdition::Form2000, &TFinLocalInFamily::EvaluateStatement},
        {FormEdition::Form2007, &TFinLocalInFamily::MergeObsoleteRows},
        {FormEdition::Form2011, &TFinLocalInFamily::AdjustStatement},
    };
    variant.command([&] {
        for (int number : {Balance, Report}) {
            auto *family = dynamic_cast<TFinLocalInFamily *>(variant.family(number));
            for (const auto &[first, change] : formChanges) {
                for (int period = 0; family && period < int(std::min(before.size(), after.size())); ++period) {
                    if ((before[std::size_t(period)] < first) != (after[std::size_t(period)] < first))
                        (family->*change)(period, period);
                }
            }
        }
        variant.ParseFamilies();
    });
}
