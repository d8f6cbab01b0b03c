#include "RunningProgram.h"

#include "model/loans/LoansFamily.h"
#include "model/names/Views.h"
#include "tests/model/NewVariants.h"
#include "ui/views/PrimaryGridForm.h"

#include <gtest/gtest.h>

#include <QCheckBox>
#include <QLineEdit>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMessageBox>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

#include <random>

using namespace Qt::StringLiterals;

namespace {

// A user who goes from window to window of a plan, leaves cells open, mistypes, and adds and deletes rows meanwhile.
class SeveralWindows : public testing::Test {
protected:
    SeveralWindows()
    {
        QObject::connect(&m_dialogs, &QTimer::timeout, [this] { confirmDialog(); });
        m_dialogs.start(0);
        program.window->resize(1200, 800);
        program.window->activateWindow();
        for (const int kind : {View::Production, View::Sales, View::Costs, View::Materials, View::Staff, View::Taxes,
                 View::OtherActivity, View::ProfitUse})
            m_forms.push_back(dynamic_cast<TPrimaryGridForm *>(program.manager->CurrentViewManager()->ShowView(kind)));
    }

    void step(std::uint32_t seed)
    {
        m_random.seed(seed);
        TPrimaryGridForm &form = *m_forms[below(m_forms.size())];
        program.window->area().setActiveSubWindow(
            qobject_cast<QMdiSubWindow *>(form.parentWidget())); // as Ctrl+Tab does
        const std::size_t what = below(10);
        if (what < 5)
            type(form);
        else if (what < 7)
            leave(form);
        else if (what < 9)
            addChangeOrDeleteARow(form);
        else
            program.run(below(2) ? "actPolicy" : "actTile");
        QCoreApplication::processEvents();
        for (TPrimaryGridForm *each : m_forms)
            check(*each);
    }

    int arrived() const { return m_arrived; }

private:
    struct Typed {
        RowPointer row;
        Cell cell;
        QString column, text;
    };

    std::size_t below(std::size_t end) { return m_random() % end; }
    static QLineEdit &editorOf(const TPrimaryGridForm &form)
    {
        return *form.grid().viewport()->findChild<QLineEdit *>();
    }

    void type(TPrimaryGridForm &form)
    {
        const bool mistypes = below(3) == 0;
        const QString text = QString::number(1 + below(99)) + (mistypes ? u"x"_s : QString());
        if (const auto open = m_typed.find(&form); open != m_typed.end()) { // refused before
            editorOf(form).setText(text);
            open->second.text = text;
            return leave(form);
        }
        const TableModel &table = form.table();
        std::vector<GridCell> cells;
        for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
            for (int column = table.fixedCols(); column < table.colCount(); ++column) {
                if (table.canEdit({column, row}) && table.choices({column, row}).isEmpty())
                    cells.push_back({column, row});
            }
        }
        if (cells.empty())
            return;
        const GridCell cell = cells[below(cells.size())];
        form.grid().setCurrent(cell);
        ASSERT_EQ(form.current(), cell);
        QTest::keyClick(&form.grid(), Qt::Key_Backspace); // opens it, empty
        QTest::keyClicks(&editorOf(form), text);
        Typed &typed = m_typed[&form];
        typed.row.point(table.rowAt(cell.row));
        typed.cell = table.cellAt(cell);
        typed.column = captionOf(table, cell);
        typed.text = text;
    }

    static QString captionOf(const TableModel &table, GridCell cell)
    {
        return table.spec().columns[std::size_t(table.subColumnOf(cell.column))].caption;
    }

    void leave(TPrimaryGridForm &form)
    {
        static constexpr Qt::Key keys[] = {Qt::Key_Return, Qt::Key_Tab, Qt::Key_Down, Qt::Key_PageUp};
        if (editorOf(form).isVisibleTo(&form))
            QTest::keyClick(&editorOf(form), keys[below(std::size(keys))]);
    }

    void addChangeOrDeleteARow(TPrimaryGridForm &form)
    {
        static constexpr Qt::Key keys[] = {Qt::Key_Insert, Qt::Key_E, Qt::Key_Delete};
        const QKeySequence wanted(Qt::CTRL | keys[below(std::size(keys))]);
        for (const ViewButton &command : form.menu()) {
            if (command.keys == wanted)
                return form.run(command);
        }
    }

    void confirmDialog()
    {
        QWidget *modal = QApplication::activeModalWidget();
        if (auto *question = qobject_cast<QMessageBox *>(modal)) {
            QMetaObject::invokeMethod(question->defaultButton(), &QPushButton::click, Qt::QueuedConnection);
        } else if (auto *dialog = qobject_cast<QDialog *>(modal)) {
            for (QCheckBox *box : dialog->findChildren<QCheckBox *>()) {
                if (below(3) == 0)
                    box->click();
            }
            QMetaObject::invokeMethod(
                dialog,
                [dialog] {
                    dialog->accept();
                    if (dialog->isVisible())
                        dialog->reject();
                },
                Qt::QueuedConnection);
        }
    }

    void check(TPrimaryGridForm &form)
    {
        const auto found = m_typed.find(&form);
        if (found == m_typed.end())
            return;
        const Typed &typed = found->second;
        if (editorOf(form).isVisibleTo(&form)) {
            EXPECT_EQ(editorOf(form).text(), typed.text);
            EXPECT_TRUE(typed.row) << "a cell stayed open without its row";
            return;
        }
        const TableModel &table = form.table();
        for (int row = table.fixedRows(); typed.row && row < table.rowCount(); ++row) {
            for (int column = table.fixedCols(); table.rowAt(row) == typed.row && column < table.colCount(); ++column) {
                const GridCell cell{column, row};
                if (table.cellAt(cell) != typed.cell || captionOf(table, cell) != typed.column)
                    continue;
                EXPECT_EQ(table.editText(cell), typed.text)
                    << qPrintable(form.GetViewName() + u": "_s + table.look({0, row}).text + u", "_s + typed.column);
                ++m_arrived;
            }
        }
        m_typed.erase(found);
    }

    const QTemporaryDir m_folder;

protected:
    RunningProgram program{m_folder.path()};
    TProject &plan = *program.manager->CreateProjectFromParams(
        wishesFor(false, ProjectCreateStruct::Production, PeriodKind::Quarter, QDate(2013, 4, 1), QDate(2014, 1, 1)));

private:
    std::vector<TPrimaryGridForm *> m_forms;
    std::map<TPrimaryGridForm *, Typed> m_typed; // what stands in open cells
    std::mt19937 m_random;
    QTimer m_dialogs;
    int m_arrived = 0;
};

} // namespace

TEST_F(SeveralWindows, TakeEachNumberInTheRowForWhichItWasTyped)
{
    const int steps = qEnvironmentVariableIsSet("TARVIK_STEPS") ? qEnvironmentVariableIntValue("TARVIK_STEPS") : 600;
    for (int seed = 0; seed < steps && !HasFailure(); ++seed) {
        SCOPED_TRACE("step " + std::to_string(seed));
        step(std::uint32_t(seed));
    }
    EXPECT_GT(arrived(), steps / 10);
}

TEST_F(SeveralWindows, TakeTheKeysInTheirTablesWhenTheyComeBack)
{
    TViewManager &views = *program.manager->CurrentViewManager();
    plan.command([&] {
        static_cast<TLoansFamily &>(*plan.family(Family::Loans))
            .addLoan({.term = {plan.periods().GetMinDate(), plan.periods().GetMaxDate()}});
    });
    for (const int kind : {View::Loans, View::Materials}) {
        auto &form = dynamic_cast<TPrimaryGridForm &>(*views.ShowView(kind));
        form.grid().setFocus();
        views.ShowView(View::Costs);
        QCoreApplication::processEvents();
        views.ShowView(kind);
        QCoreApplication::processEvents();
        EXPECT_EQ(QApplication::focusWidget(), &form.grid()) << kind;

        form.parentWidget()->showMaximized();
        views.ShowView(View::Costs);
        QCoreApplication::processEvents();
        program.window->area().activatePreviousSubWindow(); // as Ctrl+Tab does
        QCoreApplication::processEvents();
        EXPECT_EQ(QApplication::focusWidget(), &form.grid()) << kind;

        views.ShowView(View::Costs);
        program.run("actCloseWindow");
        EXPECT_EQ(QApplication::focusWidget(), &form.grid()) << kind;

        program.run("actTile");
        EXPECT_EQ(QApplication::focusWidget(), &form.grid()) << kind;
    }
}
