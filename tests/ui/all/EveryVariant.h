#pragma once

#include "AnyWindow.h"

#include "app/Command.h"

struct VariantKind {
    const char *name;
    bool isFact;
    int activity;
    int planKind = ProjectCreateStruct::Plan;
};
inline void PrintTo(const VariantKind &kind, std::ostream *out) { *out << kind.name; }

inline const auto everyKind = testing::Values(VariantKind{"FactProduction", true, ProjectCreateStruct::Production},
    VariantKind{"FactAgriculture", true, ProjectCreateStruct::Agriculture},
    VariantKind{"FactTrade", true, ProjectCreateStruct::Trade},
    VariantKind{"FactServices", true, ProjectCreateStruct::Services},
    VariantKind{"FactOther", true, ProjectCreateStruct::OtherActivity},
    VariantKind{"SimplifiedTax", true, ProjectCreateStruct::SimplifiedTaxation},
    VariantKind{"PlanProduction", false, ProjectCreateStruct::Production},
    VariantKind{"PlanAgriculture", false, ProjectCreateStruct::Agriculture},
    VariantKind{"PlanTrade", false, ProjectCreateStruct::Trade},
    VariantKind{"PlanServices", false, ProjectCreateStruct::Services},
    VariantKind{"PlanOther", false, ProjectCreateStruct::OtherActivity},
    VariantKind{"NewShop", false, ProjectCreateStruct::Trade, ProjectCreateStruct::NewEnterpriseProject},
    VariantKind{
        "ProjectOfServices", false, ProjectCreateStruct::Services, ProjectCreateStruct::OperatingEnterpriseProject},
    VariantKind{"StrategyOfServices", false, ProjectCreateStruct::Services, ProjectCreateStruct::StrategicPlan});
inline const auto nameOfKind = [](const testing::TestParamInfo<VariantKind> &kind) { return kind.param.name; };

// A new variant of each kind, and all the tables that its commands open.
class EveryVariant : public AnyWindow, public testing::WithParamInterface<VariantKind> {
protected:
    // Also the windows that the visits open in turn, one of each kind. All stay open.
    void forEveryWindow(const std::function<void(TPrimaryGridForm &)> &visit)
    {
        const TProject &project = newVariant(GetParam());
        for (const ViewCommand &command : viewCommands()) {
            if (!command.isFor(project.isFact, project.entType))
                continue;
            EXPECT_NO_THROW(manager->CurrentViewManager()->ShowView(command.kind)) << "window " << command.kind;
            while (TPrimaryGridForm *form = nextWindow()) {
                SCOPED_TRACE("window " + std::to_string(form->ViewKind()));
                form->BringToFront();
                visit(*form);
            }
            EXPECT_TRUE(m_visited.contains(command.kind)) << "window " << command.kind;
        }
    }

    std::vector<TPrimaryGridForm *> editableForms() const // of those that are open
    {
        std::vector<TPrimaryGridForm *> forms;
        for (IView *view : manager->CurrentViewManager()->views()) {
            if (auto *form = dynamic_cast<TPrimaryGridForm *>(view); form && form->IsEditable())
                forms.push_back(form);
        }
        return forms;
    }

private:
    const TProject &newVariant(const VariantKind &kind)
    {
        ProjectCreateStruct wishes = wishesFor(kind.isFact, kind.activity, PeriodKind::Quarter,
            QDate(kind.isFact ? 2010 : 2012, 4, 1), QDate(kind.isFact ? 2012 : 2013, 1, 1));
        wishes.PlanKind = kind.isFact ? wishes.PlanKind : kind.planKind;
        wishes.ScaleID = 3; // thousands, as most users have it
        wishes.ScaleValue = 1000;
        return *manager->CreateProjectFromParams(wishes);
    }

    TPrimaryGridForm *nextWindow()
    {
        for (IView *view : manager->CurrentViewManager()->views()) {
            auto *form = dynamic_cast<TPrimaryGridForm *>(view);
            if (form && m_visited.insert(form->ViewKind()).second)
                return form;
        }
        return nullptr;
    }

    std::set<int> m_visited;
};
