#include "AllValues.h"
#include "EveryVariant.h"

#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/NormList.h"
#include "widgets/NumInp.h"

#include <QRadioButton>
#include <QSpinBox>

using namespace Qt::StringLiterals;

// Each control of each dialog of characteristics, in every kind of variant, blank and filled: what somebody has typed
// goes only after a question. Where nothing would go there is none, but for those that only say that something may go.

namespace {

class Characteristics : public EveryVariant {
protected:
    struct TypedNumber {
        int family, group, ident, code, period;
        int product = 0; // of a norm
        auto operator<=>(const TypedNumber &) const = default;
        RowKey row() const { return {family, group, ident}; }
    };
    using TypedNumbers = std::map<TypedNumber, double>;

    static NormList *normsOf(TVyrItem &row)
    {
        auto *expense = dynamic_cast<TExpensesItem *>(&row);
        return expense ? expense->MasterList() : nullptr;
    }
    static double valueOf(const TProject &project, const TypedNumber &number)
    {
        TVyrItem *row = project.findRow(number.row());
        if (!row || row->IsDeleted())
            return 0;
        if (number.product == 0)
            return double(row->GetData(number.period, number.code).toReal());
        for (const auto &norm : *normsOf(*row)) {
            if (norm->productIdent() == number.product)
                return norm->GetValue(number.period, number.code);
        }
        return 0;
    }
    // The numbers in open cells, of all windows, and the norms.
    TypedNumbers typedNumbers() const
    {
        TypedNumbers numbers;
        const TProject &project = manager->CurrentViewManager()->Project();
        const auto add = [&](const TypedNumber &number) {
            if (const double value = valueOf(project, number); value != 0)
                numbers[number] = value;
        };
        for (TPrimaryGridForm *form : editableForms()) {
            const int shown = form->page();
            for (int page = 0; page < form->pageCount(); ++page) {
                form->showPage(page);
                unfold(form->table());
                forEveryOpenCell(form->table(), [&](const CellValue &value) {
                    const auto &[holder, held] = value.held;
                    add({holder->GetFamily()->GetFamilyNo(), holder->GetGroupNo(), holder->GetIdentNo(), held.code,
                        held.period});
                });
            }
            form->showPage(shown);
        }
        forEveryNorm([&](TVyrItem &row, Norm &norm) {
            for (int period = 1; period <= row.lastPeriod(); ++period) {
                for (int code : {NormValue::Entered, NormValue::UsedQuantity})
                    add({row.GetFamily()->GetFamilyNo(), row.GetGroupNo(), row.GetIdentNo(), code, period,
                        norm.productIdent()});
            }
        });
        return numbers;
    }
    static void forEveryOpenCell(const TableModel &table, const std::function<void(const CellValue &)> &visit)
    {
        for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
            for (int column = 1; column < table.colCount(); ++column) {
                if (const CellValue value = table.at({column, row});
                    value.isOpen() && value.isNumber() && !value.column->reals())
                    visit(value);
            }
        }
    }
    void forEveryNorm(const std::function<void(TVyrItem &, Norm &)> &visit) const
    {
        for (const TFamily *family : manager->CurrentViewManager()->Project().families()) {
            for (TVyrItem *row : family->rows()) {
                NormList *const norms = row->IsDeleted() ? nullptr : normsOf(*row);
                for (int i = 0; norms && i < norms->size(); ++i)
                    visit(*row, *norms->begin()[i]);
            }
        }
    }
    static std::vector<TypedNumber> gone(const TProject &project, const TypedNumbers &typed)
    {
        std::vector<TypedNumber> missing;
        for (const auto &[number, value] : typed) {
            const bool follows = number.product != 0 && number.code != NormValue::Entered; // mostly from the norm
            if (!follows && valueOf(project, number) == 0)
                missing.push_back(number);
        }
        return missing;
    }
    static bool isAnyOther(const TProject &project, const TypedNumbers &typed)
    {
        return std::ranges::any_of(
            typed, [&](const auto &number) { return valueOf(project, number.first) != number.second; });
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

    // What a control says, as a number; nothing: it is none, or holds a text.
    static std::optional<qint64> choiceOf(const QWidget *widget)
    {
        if (const auto *box = qobject_cast<const QComboBox *>(widget); box && !box->isEditable())
            return box->currentIndex();
        if (const auto *box = qobject_cast<const QSpinBox *>(widget))
            return box->value();
        if (const auto *field = qobject_cast<const TNumInp *>(widget))
            return field->value().raw();
        if (const auto *button = qobject_cast<const QAbstractButton *>(widget); button && button->isCheckable())
            return button->isChecked();
        return std::nullopt;
    }
    static void choose(QWidget *widget, qint64 choice)
    {
        if (!widget->isEnabled() || choiceOf(widget) == choice)
            return;
        if (auto *box = qobject_cast<QComboBox *>(widget)) {
            box->setCurrentIndex(int(choice));
            Q_EMIT box->activated(int(choice));
        } else if (auto *number = qobject_cast<QSpinBox *>(widget)) {
            number->setValue(int(choice));
        } else if (auto *field = qobject_cast<TNumInp *>(widget)) {
            field->setValue(Fixed::fromRaw(choice));
            Q_EMIT field->valueEdited(field->value());
        } else if (auto *button = qobject_cast<QAbstractButton *>(widget); choice || !button->autoExclusive()) {
            button->click();
        }
    }
    static std::vector<QWidget *> controlsOf(const QDialog &dialog) // those that can be changed
    {
        std::vector<QWidget *> controls;
        std::ranges::copy_if(dialog.findChildren<QWidget *>(), std::back_inserter(controls), [](const QWidget *widget) {
            const auto *box = qobject_cast<const QComboBox *>(widget);
            const auto *radio = qobject_cast<const QRadioButton *>(widget);
            return choiceOf(widget) && widget->isEnabled() && !widget->isHidden() && !(box && box->count() < 2)
                && !(radio && radio->isChecked());
        });
        return controls;
    }
    static QString change(QWidget *control)
    {
        const auto *box = qobject_cast<const QComboBox *>(control);
        const auto *button = qobject_cast<const QAbstractButton *>(control);
        const qint64 choice = *choiceOf(control);
        choose(control,
            box                                          ? (choice + 1) % box->count()
                : button                                 ? !choice
                : qobject_cast<const TNumInp *>(control) ? choice + Fixed::whole(1).raw()
                                                         : choice + 1);
        return button ? button->text()
                      : (box ? box->currentText() : u"%1 in place of %2"_s.arg(*choiceOf(control)).arg(choice));
    }

    // Opens the dialog, changes one control and confirms. Answers what it has done; nothing if there is no such
    // control.
    QString changeOne(TPrimaryGridForm &form, const ViewButton &command, std::uint32_t random)
    {
        QString done;
        inNextDialog([&](QDialog &dialog) {
            const std::vector<QWidget *> controls = controlsOf(dialog);
            if (!controls.empty()) {
                m_choicesBefore.clear();
                for (const QWidget *widget : dialog.findChildren<QWidget *>())
                    m_choicesBefore.push_back(choiceOf(widget));
                done = dialog.windowTitle() + u": "_s + change(controls[random % controls.size()]);
                dialog.accept();
            }
            if (dialog.isVisible())
                dialog.reject();
        });
        command.run(form);
        return done;
    }
    void changeBack(TPrimaryGridForm &form, const ViewButton &command)
    {
        inNextDialog([&](QDialog &dialog) {
            std::size_t place = 0;
            for (QWidget *widget : dialog.findChildren<QWidget *>()) {
                if (const std::optional<qint64> before = m_choicesBefore.at(place++))
                    choose(widget, *before);
            }
            dialog.accept();
            if (dialog.isVisible())
                dialog.reject();
        });
        command.run(form);
    }

    void tryControls(TPrimaryGridForm &form, const ViewButton &command, std::mt19937 &random)
    {
        TProject &project = form.GetProject();
        int steps = qEnvironmentVariableIsSet("TARVIK_STEPS") ? qEnvironmentVariableIntValue("TARVIK_STEPS") : 5;
        while (steps-- > 0) {
            const auto control = std::uint32_t(random());
            const TypedNumbers typed = typedNumbers();
            const AllValues before = valuesIn(project);
            shell.texts.clear();
            shell.improvise = [](Answers offered) {
                return offered.testFlag(Answer::Cancel) ? Answer::Cancel : Answer::No;
            };
            const QString done = changeOne(form, command, control);
            if (done.isEmpty())
                return;
            const QString where = form.GetViewName() + u", "_s + form.currentRow()->GetName() + u", "_s + done;
            const QString question = shell.texts.join(u'\n');
            shell.improvise = [](Answers offered) { return offered.testFlag(Answer::Yes) ? Answer::Yes : Answer::Ok; };
            const bool onlyWarns = question.startsWith(u"Внимание!") && !question.contains(u'\n'); // of other rows
            if (onlyWarns)
                changeOne(form, command, control);
            if (question.isEmpty() || onlyWarns) {
                if (!gone(project, typed).empty()) // it may only wait until the change is taken back
                    changeBack(form, command);
                const auto missing = gone(project, typed);
                EXPECT_TRUE(missing.empty())
                    << qPrintable(where) << ": gone without a question: " << qPrintable(described(project, missing));
                continue;
            }
            EXPECT_EQ(valuesThatDiffer(project, before), QStringList()) << qPrintable(where) << ": after a no";
            changeOne(form, command, control);
            const bool isUnsure =
                question.contains(u"может привести к потере") || question.contains(u", если они были");
            EXPECT_TRUE(isUnsure || isAnyOther(project, typed))
                << qPrintable(where) << ": asked about nothing: " << qPrintable(question);
        }
    }

    // The dialog as it is for the current row: its title and its choices.
    static QString kindOfDialog(TPrimaryGridForm &form, const ViewButton &command)
    {
        QStringList texts;
        inNextDialog([&](QDialog &dialog) {
            texts += dialog.windowTitle();
            for (const QWidget *control : controlsOf(dialog)) {
                const auto *button = qobject_cast<const QAbstractButton *>(control);
                texts += button ? button->text() : QString::fromLatin1(control->metaObject()->className());
            }
            dialog.reject();
        });
        command.run(form);
        return texts.join(u'\n');
    }

    // Each kind of dialog once. A change may close windows and end rows.
    void tryDialogs(TPrimaryGridForm &form, std::set<QString> &tried, std::mt19937 &random)
    {
        const auto isOpen = [lives = QPointer(&form)] { return lives && lives->ViewLink(); };
        if (!isOpen())
            return;
        form.describeAnew();
        unfold(form.table());
        std::vector<TVyrItem *> rows = form.table().items();
        std::ranges::shuffle(rows, random);
        std::set<std::pair<const RowClass *, bool>> kinds;
        for (TVyrItem *row : rows) {
            if (!isOpen())
                return;
            const std::vector<TVyrItem *> left = form.table().items();
            if (std::ranges::count(left, row) == 0 || !kinds.insert({&row->rowClass(), row->branches().empty()}).second)
                continue;
            form.goTo(*row);
            const std::optional<ViewButton> command = characteristics(form);
            if (form.currentRow() == row && command && tried.insert(kindOfDialog(form, *command)).second)
                tryControls(form, *command, random);
        }
    }

private:
    std::vector<std::optional<qint64>> m_choicesBefore;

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
        forEveryWindow([](TPrimaryGridForm &form) {
            addRow(form);
            pressButtons(form); // for the new row
        });
    }
    std::mt19937 random(std::uint32_t(qHash(QLatin1StringView(GetParam().name)))); // the kinds share most dialogs
    for (bool isFilled : {false, true}) {
        std::vector<QPointer<TPrimaryGridForm>> forms;
        for (TPrimaryGridForm *form : editableForms()) {
            forms.emplace_back(form);
            if (isFilled)
                fill(*form);
        }
        if (isFilled) {
            manager->CurrentViewManager()->Project().command(
                [this] { forEveryNorm([](TVyrItem &, Norm &norm) { norm.SetValue(1, NormValue::Entered, 2); }); });
        }
        std::set<QString> tried;
        for (const QPointer<TPrimaryGridForm> &form : forms) {
            if (form)
                tryDialogs(*form, tried, random);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Of, Characteristics, everyKind, nameOfKind);
