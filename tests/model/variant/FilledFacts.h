#pragma once

#include "tests/model/Books.h"

#include "model/cashflow/FactInputFlowFamily.h"

#include <random>

inline constexpr int FactActivities[] = {ProjectCreateStruct::Production, ProjectCreateStruct::Agriculture,
    ProjectCreateStruct::Trade, ProjectCreateStruct::Services, ProjectCreateStruct::OtherActivity,
    ProjectCreateStruct::SimplifiedTaxation};

// A fact variant across the change of the forms in 2011.
struct EmptyFacts : Books {
    explicit EmptyFacts(int activity) : Books(activity, PeriodKind::Quarter, QDate(2010, 7, 1), 4) { }
};

// Enters a number in every cell that takes one.
inline void fillWithNumbers(TVyrItem &item, std::mt19937 &random)
{
    if (dynamic_cast<TFinLocalOutItem *>(&item)) // the program works it out
        return;
    if (auto *optional = dynamic_cast<TFinLocalInpMonoItem *>(&item))
        optional->setInUse(true);
    std::vector<int> codes;
    PeriodRange periods{0, item.lastPeriod()};
    if (auto *flow = dynamic_cast<TCustomFactFlowItem *>(&item)) { // the line of a form; it has no columns of its own
        codes = {FlowCode::Reported, FlowCode::YearBefore};
        periods = {std::max(flow->periods().from, flow->report().GetFirstEvaluatedPeriod()), flow->periods().to};
    } else if (!dynamic_cast<TDataFactFlowItem *>(&item)) // entered through those lines
        std::ranges::transform(item.rowClass().columns, std::back_inserter(codes), &ValueColumn::code);
    for (int code : codes) {
        const ValueColumn *column = item.columnOf(code);
        const bool isPrice = column && column->role == Role::Price; // no window asks for one of the start
        for (int period : PeriodRange{std::max(periods.from, int(isPrice)), periods.to}) {
            if (!item.IsDeleted() && item.CanStoreValue(period, code))
                item.SetData(period, code, Fixed::whole(1 + int(random() % 900)));
        }
    }
}

// The same with a number in every cell that takes one.
struct FilledFacts : EmptyFacts {
    explicit FilledFacts(int activity) : EmptyFacts(activity)
    {
        if (auto *balance = dynamic_cast<TFinLocalInFamily *>(project->family(Family::Balance))) {
            auto &masters = familyOf<TFinGlobalInpFamily>(*project, Family::GlobalStatementInput);
            TFinLocalInpItem &others = line(*project, StatementGroup::Balance, 270, 1);
            balance->AddUserRow(others, masters.GetNewGlobalUserInpItem(others.master(), QStringLiteral("Недостачи")));
        }
        std::mt19937 random;
        project->command([&] {
            for (const TFamily *family : project->families())
                std::ranges::for_each(family->rows(), [&](TVyrItem *item) { fillWithNumbers(*item, random); });
        });
    }
};
