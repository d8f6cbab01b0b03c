#include "AllValues.h"
#include "EveryVariant.h"

#include <QSpinBox>

using namespace Qt::StringLiterals;

// Each control of each dialog of characteristics, in every kind of variant, blank and filled: what somebody has typed
// goes only after a question, and where nothing would go there is none.

namespace {

class Characteristics : public EveryVariant {
protected:
    struct TypedNumber {
        int family, group, ident, code, period;
        auto operator<=>(const TypedNumber &) const = default;
        RowKey row() const { return {family, group, ident}; }
    };
    // The numbers in open cells, of all windows.
    std::set<TypedNumber> shownNumbers() const
    {
        std::set<TypedNumber> numbers;
        for (TPrimaryGridForm *form : editableForms()) {
            unfold(form->table());
            const TableModel &table = form->table();
            for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
                for (int column = 1; column < table.colCount(); ++column) {
                    const CellValue value = table.at({column, row});
                    if (!value.isOpen() || !value.isNumber() || value.column->reals()
                        || table.shownValue({column, row}) == Fixed())
                        continue;
                    const auto &[holder, held] = value.held;
                    numbers.insert({holder->GetFamily()->GetFamilyNo(), holder->GetGroupNo(), holder->GetIdentNo(),
                        held.code, held.period});
                }
            }
        }
        return numbers;
    }
    static std::vector<TypedNumber> gone(const TProject &project, const std::set<TypedNumber> &typed)
    {
        std::vector<TypedNumber> missing;
        std::ranges::copy_if(typed, std::back_inserter(missing), [&](const TypedNumber &number) {
            const TVyrItem *row = project.findRow(number.row());
            return !row || row->IsDeleted() || row->GetData(number.period, number.code) == Fixed();
        });
        return missing;
    }
    static QString described(const TProject &project, const std::vector<TypedNumber> &numbers)
    {
        QStringList texts;
        for (const TypedNumber &number : numbers) {
            const TVyrItem *row = project.findRow(number.row());
            texts += u"%1 (%2, %3, %4), code %5, period %6"_s.arg(row ? row->GetName() : u"?"_s)
                         .arg(number.family)
                         .arg(number.group)
                         .arg(number.ident)
                         .arg(number.code)
                         .arg(number.period);
        }
        return texts.mid(0, 4).join(u"; "_s);
    }

    // All that can be changed, apart from names.
    static QList<QWidget *> controlsOf(const QDialog &dialog)
    {
        QList<QWidget *> controls;
        for (QWidget *widget : dialog.findChildren<QWidget *>()) {
            const auto *box = qobject_cast<QComboBox *>(widget);
            const auto *button = qobject_cast<QAbstractButton *>(widget);
            const bool isChoice = (box && !box->isEditable() && box->count() > 1)
                || (button && button->isCheckable() && !(button->autoExclusive() && button->isChecked()));
            if (widget->isEnabled() && !widget->isHidden() && (isChoice || qobject_cast<QSpinBox *>(widget)))
                controls += widget;
        }
        return controls;
    }
    static QString change(QWidget &control)
    {
        if (auto *box = qobject_cast<QComboBox *>(&control)) {
            box->setCurrentIndex((box->currentIndex() + 1) % box->count());
            Q_EMIT box->activated(box->currentIndex());
            return box->currentText();
        }
        if (auto *number = qobject_cast<QSpinBox *>(&control)) {
            number->setValue(number->value() + 1);
            return QString::number(number->value());
        }
        auto &button = static_cast<QAbstractButton &>(control);
        button.click();
        return button.text();
    }

    // Opens the dialog, changes one control and confirms. Answers what it has done; nothing if there is no such
    // control.
    QString changeOne(TPrimaryGridForm &form, const ViewButton &command, int place)
    {
        QString done;
        inNextDialog([&](QDialog &dialog) {
            const QList<QWidget *> controls = controlsOf(dialog);
            if (place < controls.size()) {
                done = dialog.windowTitle() + u": "_s + change(*controls[place]);
                dialog.accept();
            }
            if (dialog.isVisible())
                dialog.reject();
        });
        command.run(form);
        return done;
    }

    void tryControls(TPrimaryGridForm &form)
    {
        TProject &project = form.GetProject();
        const std::optional<ViewButton> command = characteristics(form);
        if (!command)
            return;
        for (int place = 0; place < MostControls; ++place) {
            const std::set<TypedNumber> typed = shownNumbers();
            const AllValues before = valuesIn(project);
            shell.texts.clear();
            shell.improvise = [](Answers offered) {
                return offered.testFlag(Answer::Cancel) ? Answer::Cancel : Answer::No;
            };
            QString done = changeOne(form, *command, place);
            if (done.isEmpty())
                return;
            const QString where = form.GetViewName() + u", "_s + form.currentRow()->GetName() + u", "_s + done;
            if (shell.texts.isEmpty()) {
                const auto missing = gone(project, typed);
                EXPECT_TRUE(missing.empty())
                    << qPrintable(where) << ": gone without a question: " << qPrintable(described(project, missing));
                continue;
            }
            EXPECT_EQ(valuesThatDiffer(project, before), QStringList()) << qPrintable(where) << ": after a no";
            shell.improvise = [](Answers offered) { return offered.testFlag(Answer::Yes) ? Answer::Yes : Answer::Ok; };
            const QString question = shell.texts.join(u'\n');
            changeOne(form, *command, place);
            EXPECT_FALSE(gone(project, typed).empty() && valuesThatDiffer(project, before).empty())
                << qPrintable(where) << ": asked about nothing: " << qPrintable(question);
        }
    }

private:
    static constexpr int MostControls = 12;

    static std::optional<ViewButton> characteristics(const TPrimaryGridForm &form)
    {
        for (const ViewButton &command : form.menu()) {
            if (command.keys == QKeySequence(Qt::CTRL | Qt::Key_E) && (!command.enabled || command.enabled(form)))
                return command;
        }
        return std::nullopt;
    }
};

} // namespace

TEST_P(Characteristics, TakeTypedNumbersAwayOnlyAfterAQuestion)
{
    {
        const auto user = agreeToEverything();
        forEveryWindow([](TPrimaryGridForm &form) { addRow(form); });
    }
    std::mt19937 random(1);
    for (bool isFilled : {false, true}) {
        const std::vector<TPrimaryGridForm *> forms = editableForms();
        for (TPrimaryGridForm *form : forms) {
            if (isFilled)
                fill(*form);
        }
        for (TPrimaryGridForm *form : forms) {
            form->describeAnew();
            unfold(form->table());
            constexpr int RowsOfWindow = 3;
            std::vector<TVyrItem *> rows = form->table().items();
            std::ranges::shuffle(rows, random);
            rows.resize(std::min(rows.size(), std::size_t(RowsOfWindow)));
            for (TVyrItem *row : rows) {
                form->goTo(*row);
                if (form->currentRow() == row)
                    tryControls(*form);
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Of, Characteristics, everyKind, nameOfKind);
