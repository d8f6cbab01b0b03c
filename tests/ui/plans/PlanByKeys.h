#pragma once

#include "tests/ui/EcoWindows.h"

#include "model/names/Views.h"
#include "model/session/ViewManager.h"

#include <QLabel>
#include <QMenu>
#include <QPlainTextEdit>
#include <QTreeWidget>

using namespace Qt::StringLiterals;

// Works on a plan as a user without a mouse does, and reads its figures from the texts in the windows.
// A row is named by the beginning of its name; "Доска/Приобретено" is the first such row below that other one.
// What can't be done ends the test with an exception.
class PlanByKeys : public EcoWindows {
protected:
    using Numbers = std::vector<double>;
    using Form = TPrimaryGridForm;
    using DialogSteps = std::function<void(QDialog &)>;

    struct Line { // of a table, in one of the columns under each period
        QString row;
        int subColumn = 0;
    };

    void startPlan(PeriodKind kind, QDate firstDay, int periods, int activity = ProjectCreateStruct::Production)
    {
        const int months = monthsPerPeriod(kind);
        ProjectCreateStruct wishes =
            wishesFor(false, activity, kind, firstDay.addMonths(months), firstDay.addMonths(months * periods));
        wishes.PrjName = u"Бизнес-план"_s;
        manager->CreateProjectFromParams(wishes)->entNum = 1;
    }
    TViewManager &views() const { return *manager->CurrentViewManager(); }
    Form &front() const { return dynamic_cast<Form &>(*views().LastView()); }
    Form &page(int kind, int number)
    {
        Form &form = window(kind);
        key(form, Qt::Key(Qt::Key_1 + number), Qt::AltModifier);
        return form;
    }

    // In a table

    static void key(Form &form, Qt::Key key, Qt::KeyboardModifiers modifiers = {})
    {
        QTest::keyClick(&form.grid(), key, modifiers);
    }
    // From the top downwards, unfolding what is on the way.
    static Form &goDownTo(Form &form, const QString &path)
    {
        const TableModel &table = form.table();
        key(form, Qt::Key_Home, Qt::ControlModifier);
        for (const QString &name : path.split(u'/', Qt::SkipEmptyParts)) {
            while (!table.look({0, form.current().row}).text.startsWith(name)) {
                const int row = form.current().row;
                if (table.outline(row).box == RowOutline::Box::Collapsed)
                    key(form, Qt::Key_Space);
                key(form, Qt::Key_Down);
                require(form.current().row > row, u"no row %1 in window %2"_s.arg(path).arg(form.ViewKind()));
            }
        }
        return form;
    }
    static void typeHere(Form &form, double value)
    {
        require(form.table().canEdit(form.current()),
            u"locked: window %1, %2, column %3"_s.arg(form.ViewKind())
                .arg(form.table().look({0, form.current().row}).text)
                .arg(form.current().column));
        QTest::keyClicks(&form.grid(), QString::number(value, 'g', 12));
        key(form, Qt::Key_Return);
    }
    // Period by period. Enter may lead anywhere, so the arrows go to each cell.
    static void typeIn(Form &form, const Line &line, const Numbers &values, int firstPeriod = 1)
    {
        const int row = goDownTo(form, line.row).current().row;
        for (int period = firstPeriod; const double value : values) {
            walkTo(form, {columnOf(form, period++, line.subColumn), row});
            typeHere(form, value);
        }
    }
    // Column by column, in a table of the plan's start.
    static void typeOpening(Form &form, const QString &row, const Numbers &values, int firstColumn = 0)
    {
        for (int column = firstColumn; const double value : values)
            typeIn(form, {row, column++}, {value}, 0);
    }
    static void typeForAll(Form &form, const Line &line, double value, int firstPeriod = 1)
    {
        typeIn(form, line, Numbers(std::size_t(form.GetProject().periods().lastIndex() + 1 - firstPeriod), value),
            firstPeriod);
    }

    // From the menu of the table, which holds the buttons of the tool bar too.
    static void pick(Form &form, const QString &text, DialogSteps inDialog = {})
    {
        bool offered = false;
        QTimer::singleShot(0, [&] {
            QWidget *menu = QApplication::activePopupWidget();
            QList<QAction *> actions = menu->actions() + menu->actions().last()->menu()->actions();
            actions.removeIf([&](const QAction *action) {
                return !action->isEnabled() || !action->text().remove(u'&').startsWith(text);
            });
            menu->close();
            offered = !actions.isEmpty();
            if (offered && inDialog)
                inNextDialog(inDialog);
            if (offered)
                actions.first()->trigger();
        });
        key(form, Qt::Key_F10, Qt::AltModifier);
        require(offered, u"no command %1 in window %2"_s.arg(text).arg(form.ViewKind()));
        QTest::qWait(1); // a new window may ask something at once
    }
    Form &open(Form &form, const QString &row, const QString &command, DialogSteps inDialog = {})
    {
        pick(goDownTo(form, row), command, std::move(inDialog));
        require(&front() != &form, u"%1 opens nothing"_s.arg(command));
        return front();
    }
    // Beside or below that row; an empty table needs none.
    static void add(Form &form, const QString &at, const QString &name, DialogSteps more = {})
    {
        goDownTo(form, at);
        inNextDialog([&](QDialog &dialog) {
            type(name);
            if (more)
                more(dialog);
            finish(dialog);
        });
        key(form, Qt::Key_Insert, Qt::ControlModifier);
        require(form.currentRow() && form.currentRow()->GetName() == name, u"not added: "_s + name);
    }

    // In a dialog

    static void tabTo(const QWidget &field)
    {
        constexpr int MostFields = 40;
        for (int tabs = 0; tabs < MostFields && focused() != &field && !field.isAncestorOf(focused()); ++tabs)
            press(Qt::Key_Tab);
        EXPECT_TRUE(focused() == &field || field.isAncestorOf(focused())) << "Tab does not reach a field";
    }
    static QWidget &fieldOf(const QDialog &dialog, const QString &label)
    {
        for (const QLabel *name : dialog.findChildren<QLabel *>()) {
            if (name->buddy() && name->text().remove(u'&').startsWith(label))
                return *name->buddy();
        }
        throw std::runtime_error("no such field: " + label.toStdString());
    }
    static void fill(QDialog &dialog, const QString &label, const QString &text)
    {
        QWidget &field = fieldOf(dialog, label);
        tabTo(field);
        const auto *list = qobject_cast<QComboBox *>(&field);
        press(list ? Qt::Key_Home : Qt::Key_A, list ? Qt::NoModifier : Qt::ControlModifier);
        if (!list)
            return type(text);
        for (int index = 0; index < list->findText(text, Qt::MatchStartsWith); ++index)
            press(Qt::Key_Down);
        EXPECT_TRUE(list->currentText().startsWith(text)) << qPrintable(text);
    }
    static void tick(QDialog &dialog, const QStringList &texts) // check boxes, radio buttons, buttons
    {
        for (const QString &text : texts) {
            QList<QAbstractButton *> buttons = dialog.findChildren<QAbstractButton *>();
            buttons.removeIf([&](const QAbstractButton *button) {
                return !button->isEnabled() || !button->text().remove(u'&').startsWith(text);
            });
            ASSERT_FALSE(buttons.isEmpty()) << qPrintable(text);
            QTest::keyClick(buttons.first(), Qt::Key_Space);
        }
    }
    static DialogSteps ticking(const QStringList &texts)
    {
        return [texts](QDialog &dialog) { tick(dialog, texts); };
    }
    static DialogSteps andFinishing(DialogSteps steps)
    {
        return [steps](QDialog &dialog) {
            steps(dialog);
            finish(dialog);
        };
    }
    static void finish(QDialog &dialog)
    {
        picture(dialog, dialog.windowTitle().replace(u'/', u' '));
        press(Qt::Key_Return, Qt::ControlModifier);
        if (dialog.isVisible()) {
            ADD_FAILURE() << "not confirmed: " << qPrintable(dialog.windowTitle());
            dialog.reject();
        }
    }

    // What the windows show

    static Numbers shown(Form &form, const Line &line, int firstPeriod = 1)
    {
        const int row = rowShown(form, line.row);
        Numbers values;
        for (int period = firstPeriod; period <= form.GetProject().periods().lastIndex(); ++period)
            values.push_back(numberIn(form.table().look({columnOf(form, period, line.subColumn), row}).text));
        return values;
    }
    static void expectNear(const Numbers &found, const Numbers &expected, const QString &what, double within = 1)
    {
        ASSERT_EQ(found.size(), expected.size()) << qPrintable(what);
        for (std::size_t i = 0; i < found.size(); ++i)
            EXPECT_NEAR(found[i], expected[i], within) << qPrintable(what) << ", value " << i + 1;
    }
    static void expectShown(Form &form, const Line &line, const Numbers &expected, int firstPeriod = 1)
    {
        expectNear(shown(form, line, firstPeriod), expected, line.row);
    }
    QString problems() { return show<TPrimaryForm>(View::Problems).findChild<QPlainTextEdit *>()->toPlainText(); }
    static inline const QString NoProblems = u"Нет проблем"_s;

    // With TARVIK_PICTURES: every open table, and the plan as a file for the program.
    void pictureAll(const QString &name) const
    {
        for (IView *view : views().views()) {
            if (auto *form = dynamic_cast<Form *>(view))
                picture(*form, u"%1-%2"_s.arg(name).arg(form->ViewKind()));
        }
        if (const QString pictures = qEnvironmentVariable("TARVIK_PICTURES"); !pictures.isEmpty())
            views().Project().SaveToFile(QDir(pictures).filePath(name + u".pln"_s));
    }

private:
    static void require(bool holds, const QString &otherwise)
    {
        if (!holds)
            throw std::runtime_error(otherwise.toStdString());
    }
    static int columnOf(const Form &form, int period, int subColumn)
    {
        const TableModel &table = form.table();
        for (int column = table.fixedCols(); column < table.colCount(); ++column) {
            if (table.periodAt(column) == period && table.subColumnOf(column) == subColumn)
                return column;
        }
        throw std::runtime_error("no such column in window " + std::to_string(form.ViewKind()));
    }
    static void walkTo(Form &form, GridCell cell)
    {
        for (GridCell at = form.current(); at != cell; at = form.current()) {
            const Qt::Key across = at.column < cell.column ? Qt::Key_Right : Qt::Key_Left;
            key(form, at.row == cell.row ? across : at.row < cell.row ? Qt::Key_Down : Qt::Key_Up);
            require(form.current() != at, u"the cursor is stuck in window %1"_s.arg(form.ViewKind()));
        }
    }
    // The totals above and below the rows go by their whole names.
    static int rowShown(Form &form, const QString &name)
    {
        const TableModel &table = form.table();
        for (int row = 0; row < table.rowCount() + table.shape().footerRowCount; ++row) {
            if ((row < table.fixedRows() || row >= table.rowCount()) && table.look({0, row}).text == name)
                return row;
        }
        return goDownTo(form, name).current().row;
    }
    static double numberIn(QString text)
    {
        text.remove(QChar::Nbsp).replace(u'−', u'-').replace(u',', u'.');
        bool isNumber = true;
        const double number = text.isEmpty() ? 0 : text.toDouble(&isNumber);
        require(isNumber, u"no number: "_s + text);
        return number;
    }
};
