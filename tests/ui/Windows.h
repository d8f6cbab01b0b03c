#pragma once

#include "tests/base/ScriptedShell.h"
#include "tests/model/NewVariants.h"
#include "tests/widgets/Modal.h"

#include "model/ModelClasses.h"
#include "model/session/ProjectManager.h"
#include "model/session/ViewKinds.h"
#include "model/variant/VariantLife.h"
#include "ui/ViewClasses.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/views/GraphicReflexList.h"
#include "widgets/TextEdits.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>
#include <QToolButton>

// Stands for a window of charts: it shows the first row that it was opened with.
class ChartDouble final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &) const override
    {
        return {.rows = {{.from = m_chart->series.front().row(), .take = Take::Row}}};
    }

private:
    const std::shared_ptr<TGraphicReflexList> m_chart = ViewLink()->GraphicList;
};

// The program's data windows without the program: variants with the rows that it is delivered with.
class Windows : public testing::Test {
protected:
    Windows()
    {
        static const bool once = [] {
            registerModelClasses();
            registerViews();
            RegisterViewClass<ChartDouble>(View::Chart);
            return true;
        }();
        static_cast<void>(once);
        qputenv("XDG_CONFIG_HOME", QFile::encodeName(folder.filePath(QStringLiteral("settings"))));
        start();
    }

    void start() // also a second time, as the next day
    {
        manager.reset();
        manager = std::make_unique<TProjectManager>(shell, folder.path(), QStringLiteral(TEMPLATES));
        manager->LoadGlobalInfo();
    }

    // The periods of the years `from` to `to`.
    TProject &create(
        PeriodKind kind, int from, int to, int activity = ProjectCreateStruct::Production, bool isFact = true)
    {
        const QDate first = QDate(from, 1, 1).addMonths(monthsPerPeriod(kind));
        TProject *project =
            manager->CreateProjectFromParams(wishesFor(isFact, activity, kind, first, QDate(to + 1, 1, 1)));
        EXPECT_TRUE(project);
        return *project;
    }
    template<class Form> Form &show(int kind)
    {
        return dynamic_cast<Form &>(*manager->CurrentViewManager()->ShowView(kind));
    }

    // By its text or its hint.
    static void click(const TPrimaryGridForm &form, const QString &name)
    {
        for (QToolButton *button : form.findChildren<QToolButton *>()) {
            const QAction *tool = button->defaultAction(); // a narrow window has it in the menu at the end of the bar
            if ((tool ? tool->isVisible() : !button->isHidden())
                && (button->text() == name || button->toolTip() == plainHint(name)))
                return button->click();
        }
        ADD_FAILURE() << "no such button: " << qPrintable(name);
    }
    static QStringList names(const TPrimaryGridForm &form)
    {
        QStringList names;
        for (int row = form.table().fixedRows(); row < form.table().rowCount(); ++row)
            names += form.table().look({0, row}).text;
        return names;
    }
    static QStringList titles(const TPrimaryGridForm &form)
    {
        QStringList titles;
        for (int column = form.table().fixedCols(); column < form.table().colCount(); ++column)
            titles += form.table().look({column, GridCell::Header}).text.replace(QChar::Nbsp, QChar::Space);
        return titles;
    }

    QTemporaryDir folder{QDir::tempPath() + QStringLiteral("/Доля 50%1 XXXXXX")};
    ScriptedShell shell;
    std::unique_ptr<TProjectManager> manager;
};
