#include "FilledFacts.h"

// A variant that is joined into an empty one of its kind, half of the periods at a time, arrives whole.

namespace {

std::vector<QDate> datesOf(const TProject &variant, PeriodRange periods)
{
    std::vector<QDate> dates;
    for (int period : periods)
        dates.push_back(variant.periods().GetDate(period));
    return dates;
}

// The caller of a join tells where the rows of the user go: here to the same sample rows of the template.
std::vector<TTwoItemStruct> ontoThemselves(const TProject &variant)
{
    std::vector<TTwoItemStruct> rows;
    for (const TFamily *family : variant.families()) {
        for (const TVyrItem *row : family->rows()) {
            if (!row->IsStandard())
                rows.push_back({row->id(), row->id()});
        }
    }
    return rows;
}

void expectSameValues(const TFamily &source, const TFamily &target)
{
    for (const TVyrItem *row : source.rows()) {
        const TVyrItem *joined = target.FindItem(row->id());
        ASSERT_TRUE(joined) << qPrintable(row->GetName());
        for (const ValueColumn &column : row->rowClass().columns)
            ASSERT_EQ(Books::of(*joined, column.code), Books::of(*row, column.code))
                << source.className() << ' ' << row->GetGroupNo() << '/' << row->GetIdentNo() << ", code "
                << column.code;
    }
}

} // namespace

TEST(Joining, BringsEverythingThatWasEnteredInFactsOfEveryKind)
{
    for (int activity : FactActivities) {
        SCOPED_TRACE(activity);
        const FilledFacts source(activity);
        const EmptyFacts target(activity);
        ASSERT_TRUE(source.project->JoinData(*target.project, JoinCheck::Strict));
        for (PeriodRange half : {PeriodRange{1, 2}, {3, 4}})
            source.project->JoinTo(
                *target.project, {.dates = datesOf(*source.project, half), .rows = ontoThemselves(*source.project)});
        for (const TFamily *family : source.project->families()) {
            if (family->CanJoin() || family->GetFamilyNo() == Family::FactProfit)
                expectSameValues(*family, *target.project->family(family->GetFamilyNo()));
        }
    }
}
