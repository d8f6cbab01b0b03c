#pragma once

#include "tests/model/Books.h"

#include "model/names/CashFlowRows.h"

#include <random>

inline constexpr int FactActivities[] = {ProjectCreateStruct::Production, ProjectCreateStruct::Agriculture,
    ProjectCreateStruct::Trade, ProjectCreateStruct::Services, ProjectCreateStruct::OtherActivity,
    ProjectCreateStruct::SimplifiedTaxation};

// A fact variant across the change of the forms in 2011.
struct EmptyFacts : Books {
    explicit EmptyFacts(int activity) : Books(activity, PeriodKind::Quarter, QDate(2010, 7, 1), 4) { }
};

// The same with a number in every cell that takes one.
struct FilledFacts : EmptyFacts {
    explicit FilledFacts(int activity) : EmptyFacts(activity)
    {
        if (auto *balance = dynamic_cast<TFinLocalInFamily *>(project->family(Family::Balance))) {
            auto &masters = familyOf<TFinGlobalInpFamily>(*project, Family::GlobalStatementInput);
            TFinLocalInpItem &others = line(*project, StatementGroup::Balance, 270, 1);
            balance->AddUserRow(others, masters.GetNewGlobalUserInpItem(others.master(), QStringLiteral("Недостачи")));
        }
        project->command([this] {
            for (const TFamily *family : project->families())
                std::ranges::for_each(family->rows(), [this](TVyrItem *item) { fill(*item); });
        });
    }

private:
    void fill(TVyrItem &item)
    {
        if (item.GetFamily()->GetFamilyNo() == Family::CashFlow && item.GetGroupNo() == FlowEdition::Data)
            return; // entered through the lines of the forms
        if (auto *optional = dynamic_cast<TFinLocalInpMonoItem *>(&item))
            optional->setInUse(true);
        for (const ValueColumn &column : item.rowClass().columns) {
            for (int period : PeriodRange{0, item.lastPeriod()}) {
                if (!item.IsDeleted() && item.CanStoreValue(period, column.code))
                    item.SetData(period, column.code, Fixed::whole(1 + int(m_random() % 900)));
            }
        }
    }

    std::mt19937 m_random;
};
