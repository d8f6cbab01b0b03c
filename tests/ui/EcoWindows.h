#pragma once

#include "Windows.h"

#include <QComboBox>
#include <QLineEdit>

// Works in the economic windows as a user does: rows are known by their names, commands by their texts.
// Value columns count from 0, behind the names and whatever stands beside them.
class EcoWindows : public Windows {
protected:
    TProject &fact(int activity = ProjectCreateStruct::Production)
    {
        return create(PeriodKind::Quarter, 2011, 2011, activity);
    }
    TProject &plan(int activity = ProjectCreateStruct::Production)
    {
        return create(PeriodKind::Quarter, 2012, 2012, activity, false);
    }
    TPrimaryGridForm &window(int kind) { return show<TPrimaryGridForm>(kind); }

    // The totals above and below the rows are found too.
    static GridCell cellOf(const TPrimaryGridForm &form, const QString &name, int column = 0)
    {
        const TableModel &table = form.table();
        for (int row = 0; row < table.rowCount() + table.shape().footerRowCount; ++row) {
            if (table.look({0, row}).text == name)
                return {table.fixedCols() + column, row};
        }
        throw std::runtime_error("no such row: " + name.toStdString());
    }
    static void unfold(TableModel &table)
    {
        for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
            if (table.outline(row).box == RowOutline::Box::Collapsed)
                table.toggle(row);
        }
    }

    static void select(TPrimaryGridForm &form, const QString &name, int column = 0)
    {
        form.grid().setCurrent(cellOf(form, name, column));
    }
    static double valueAt(const TPrimaryGridForm &form, const QString &name, int column = 0) // as shown
    {
        return double(form.table().shownValue(cellOf(form, name, column)).toReal());
    }
    static bool canEnter(const TPrimaryGridForm &form, const QString &name, int column = 0)
    {
        return form.table().canEdit(cellOf(form, name, column));
    }
    static void enter(TPrimaryGridForm &form, const QString &name, int column, double value)
    {
        const CellText typed{cellOf(form, name, column), NumberText::editedReal(value)};
        EXPECT_TRUE(form.table().canEdit(typed.cell)) << qPrintable(name) << ", column " << column;
        EXPECT_EQ(form.grid().store({&typed, 1}).value_or(Refusal()).why, QString());
    }

    // The command of the menu whose text begins so; nothing when it is not offered or disabled.
    static std::optional<ViewButton> commandOf(const TPrimaryGridForm &form, const QString &text)
    {
        for (const ViewButton &command : form.menu()) {
            if (command.text.startsWith(text) && (!command.enabled || command.enabled(form)))
                return command;
        }
        return std::nullopt;
    }
    static void choose(TPrimaryGridForm &form, const QString &text, std::function<void(QDialog &)> inDialog = {})
    {
        const std::optional<ViewButton> command = commandOf(form, text);
        ASSERT_TRUE(command) << "no such command: " << qPrintable(text);
        if (inDialog)
            inNextDialog(std::move(inDialog));
        command->run(form);
    }

    // Steps in a dialog of characteristics: types the name, chooses the place when one is given, does more, confirms.
    static std::function<void(QDialog &)> naming(
        const QString &name, const QString &place = {}, std::function<void(QDialog &)> more = {})
    {
        return [name, place, more](QDialog &dialog) {
            for (QComboBox *places : dialog.findChildren<QComboBox *>()) {
                if (const int index = places->isEditable() ? -1 : places->findText(place); index >= 0) {
                    places->setCurrentIndex(index);
                    Q_EMIT places->activated(index);
                }
            }
            const QComboBox *names = dialog.findChild<QComboBox *>();
            (names && names->isEditable() ? names->lineEdit() : dialog.findChild<QLineEdit *>())->setText(name);
            if (more)
                more(dialog);
            confirm(dialog);
        };
    }
    static QPushButton &okOf(QDialog &dialog)
    {
        const QList<QPushButton *> buttons = dialog.findChildren<QPushButton *>();
        return **std::ranges::find(buttons, QStringLiteral("OK"), &QPushButton::text);
    }
    static void confirm(QDialog &dialog)
    {
        picture(dialog, dialog.windowTitle());
        dialog.accept();
        if (dialog.isVisible()) {
            ADD_FAILURE() << "not confirmed: " << qPrintable(dialog.windowTitle());
            dialog.reject();
        }
    }

    // To look at: saved as NAME.png when the environment variable TARVIK_PICTURES names a folder.
    static void picture(QWidget &widget, const QString &name)
    {
        const QString pictures = qEnvironmentVariable("TARVIK_PICTURES");
        if (pictures.isEmpty() || !QDir().mkpath(pictures))
            return;
        if (dynamic_cast<TPrimaryForm *>(&widget))
            widget.resize(1000, 560);
        widget.grab().save(QDir(pictures).filePath(name + QStringLiteral(".png")));
    }
};
