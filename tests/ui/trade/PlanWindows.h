#pragma once

#include "tests/model/TestPlan.h"
#include "tests/ui/EcoWindows.h"

#include "model/names/Views.h"
#include "model/session/ViewManager.h"

#include <QAbstractButton>
#include <QLabel>

// Fills whole plans through their windows, a line of periods at a time.
class PlanWindows : public EcoWindows {
protected:
    using Steps = std::function<void(QDialog &)>;

    TPrimaryGridForm &unfolded(int kind)
    {
        TPrimaryGridForm &form = window(kind);
        unfold(form);
        return form;
    }
    static void unfold(TPrimaryGridForm &form)
    {
        for (int row = form.table().fixedRows(); row < form.table().rowCount(); ++row) {
            if (form.table().outline(row).box == RowOutline::Box::Collapsed)
                form.table().toggle(row);
        }
    }
    TPrimaryGridForm *openWindow(int kind) const
    {
        return dynamic_cast<TPrimaryGridForm *>(manager->CurrentViewManager()->FindView(kind));
    }

    // Into one of the columns that each period has. A 0 is left out.
    static void enterLine(TPrimaryGridForm &form, const QString &name, int column, const Numbers &values)
    {
        for (double value : values) {
            if (value != 0)
                enter(form, name, column, value);
            column += int(form.table().spec().columns.size());
        }
    }
    static void enterLine(TPrimaryGridForm &form, RowKey key, int column, const Numbers &values)
    {
        const int row = form.table().indexOf(requireRow(form.GetProject(), key)).value();
        for (double value : values) {
            const CellText typed{{form.table().fixedCols() + column, row}, NumberText::editedReal(value)};
            EXPECT_TRUE(form.table().canEdit(typed.cell)) << key.ident << ", column " << column;
            EXPECT_EQ(form.grid().store({&typed, 1}).value_or(Refusal()).why, QString());
            column += int(form.table().spec().columns.size());
        }
    }

    // Types into the field with that label, or chooses the entry of its list that begins so.
    static void fill(const QDialog &dialog, const QString &label, const QString &text)
    {
        for (const QLabel *name : dialog.findChildren<QLabel *>()) {
            if (!name->text().remove(u'&').startsWith(label))
                continue;
            if (auto *edit = qobject_cast<QLineEdit *>(name->buddy()))
                return edit->selectAll(), edit->insert(text);
            auto *const box = qobject_cast<QComboBox *>(name->buddy());
            ASSERT_GE(box->findText(text, Qt::MatchStartsWith), 0) << qPrintable(label + text);
            box->setCurrentIndex(box->findText(text, Qt::MatchStartsWith));
            return Q_EMIT box->activated(box->currentIndex());
        }
        ADD_FAILURE() << "no such field: " << qPrintable(label);
    }
    static QAbstractButton &buttonOf(const QDialog &dialog, const QString &text)
    {
        for (QAbstractButton *button : dialog.findChildren<QAbstractButton *>()) {
            if (button->text().remove(u'&').startsWith(text))
                return *button;
        }
        throw std::runtime_error("no such button: " + text.toStdString());
    }

    // With the cursor on the row `at`, if one is given.
    static void add(TPrimaryGridForm &form, const QString &at, const Steps &steps)
    {
        if (!at.isEmpty())
            select(form, at);
        const QList<ViewButton> menu = form.menu();
        const auto insert = std::ranges::find(menu, QKeySequence(Qt::CTRL | Qt::Key_Insert), &ViewButton::keys);
        ASSERT_NE(insert, menu.end());
        choose(form, insert->text, steps);
    }

    static std::vector<std::string> problemsOf(const TProject &project) { return TestPlan::problems(project); }
};
