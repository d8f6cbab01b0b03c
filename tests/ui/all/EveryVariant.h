#pragma once

#include "tests/ui/EcoWindows.h"

#include "app/Command.h"
#include "model/session/ViewKinds.h"

#include <QPointer>

struct VariantKind {
    const char *name;
    bool isFact;
    int activity;
    int planKind = ProjectCreateStruct::Plan;
};
inline void PrintTo(const VariantKind &kind, std::ostream *out) { *out << kind.name; }

// A new variant of each kind, and all the tables that its commands open.
class EveryVariant : public EcoWindows, public testing::WithParamInterface<VariantKind> {
protected:
    // Also the windows that the visits open in turn, one of each kind. All stay open.
    void forEveryWindow(const std::function<void(TPrimaryGridForm &)> &visit)
    {
        const TProject &project = newVariant(GetParam());
        for (const ViewCommand &command : viewCommands()) {
            if (!command.isFor(project.isFact, project.entType) || !hasViewClass(command.kind))
                continue;
            EXPECT_NO_THROW(manager->CurrentViewManager()->ShowView(command.kind)) << "window " << command.kind;
            while (TPrimaryGridForm *form = nextWindow()) {
                SCOPED_TRACE("window " + std::to_string(form->ViewKind()));
                form->BringToFront();
                visit(*form);
            }
        }
    }

    static QStringList texts(const TPrimaryGridForm &form)
    {
        const TableModel &table = form.table();
        QStringList lines;
        for (int row = 0; row < table.rowCount() + table.shape().footerRowCount; ++row) {
            QStringList cells;
            for (int column = 0; column < table.colCount(); ++column)
                cells += table.look({column, row}).text;
            lines += cells.join(u'|');
        }
        return lines;
    }
    static QString differences(const QStringList &before, const QStringList &after)
    {
        const auto [one, other] = std::ranges::mismatch(before, after);
        return one == before.end() || other == after.end() ? QString() : *one + QStringLiteral(" became ") + *other;
    }

private:
    const TProject &newVariant(const VariantKind &kind)
    {
        if (kind.isFact)
            return create(PeriodKind::Quarter, 2010, 2011, kind.activity);
        ProjectCreateStruct wishes =
            wishesFor(false, kind.activity, PeriodKind::Quarter, QDate(2012, 4, 1), QDate(2013, 1, 1));
        wishes.PlanKind = kind.planKind;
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
