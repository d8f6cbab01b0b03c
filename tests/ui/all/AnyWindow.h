#pragma once

#include "RandomUse.h"

#include "base/libraries/EntryPoint.h"
#include "documents/WriterLibrary.h"
#include "model/rows/UnknownCode.h"
#include "printout/ToDocument.h"
#include "printout/ToWorkbook.h"
#include "ui/loans/PrimLoansForms.h"
#include "ui/views/ViewButtons.h"

#include <QPointer>
#include <QProgressBar>
#include <QScopedValueRollback>

// What can be done in any data window, whatever it shows.
class AnyWindow : public EcoWindows {
protected:
    // Questions are answered with yes and dialogs confirmed with what they propose, while the result lives.
    std::unique_ptr<QTimer> agreeToEverything()
    {
        shell.improvise = [](Answers offered) { return offered.testFlag(Answer::Yes) ? Answer::Yes : Answer::Ok; };
        auto user = std::make_unique<QTimer>();
        QObject::connect(user.get(), &QTimer::timeout, [] {
            auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
            if (dialog && !dialog->findChild<QProgressBar *>()) { // an export runs to its end
                if (dialog->windowTitle().contains(u"соглашени", Qt::CaseInsensitive))
                    fillBlanks(*dialog);
                picture(*dialog, dialog->windowTitle());
                QTimer::singleShot(0, dialog, [dialog] { // later: it may open another one
                    dialog->accept();
                    if (dialog->isVisible())
                        dialog->reject();
                });
            }
        });
        user->start(0);
        return user;
    }

    // With the name and the place that the dialog proposes. False: not at the current row.
    static bool addRowHere(TPrimaryGridForm &form)
    {
        for (const ViewButton &command : form.menu()) {
            if (command.keys != QKeySequence(Qt::CTRL | Qt::Key_Insert) || (command.enabled && !command.enabled(form)))
                continue;
            command.run(form);
            return true;
        }
        return false;
    }
    static void addRow(TPrimaryGridForm &form)
    {
        if (dynamic_cast<TfmPrimaryLoans *>(&form))
            click(form, QStringLiteral("Добавить")); // an agreement: there are no rows without one
        for (int row = form.table().fixedRows(); row < form.table().rowCount(); ++row) {
            form.grid().setCurrent({form.current().column, row});
            if (addRowHere(form))
                return;
        }
    }

    static void pressButtons(TPrimaryGridForm &form)
    {
        for (const ViewButton &button : QList(form.table().spec().buttons)) {
            if (button.run && !button.pressed && (!button.enabled || button.enabled(form)))
                button.run(form);
        }
    }
    // On each row, so that the windows of single rows open too.
    static void pressButtonsOfRows(TPrimaryGridForm &form)
    {
        for (int row = form.table().fixedRows(); row < form.table().rowCount(); ++row) {
            form.grid().setCurrent({form.current().column, row});
            pressButtons(form);
        }
    }

    // The first periods of all rows.
    static void fill(TPrimaryGridForm &form)
    {
        unfold(form.table());
        const TableModel &table = form.table();
        const int columns = std::min(table.colCount(), table.fixedCols() + 2 * int(table.spec().columns.size()));
        std::vector<CellText> typed;
        for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
            for (int column = 1; column < columns; ++column)
                typed.push_back({{column, row}, QString::number(10 + (7 * row + 3 * column) % 80)});
        }
        form.grid().store(typed); // some may be refused
    }

    static bool knows(const TVyrItem &row, int code)
    {
        bool isKnown = true;
        const QScopedValueRollback listening(onUnknownCode);
        onUnknownCode = [&](const TVyrItem &asked) { isKnown &= &asked != &row; };
        row.GetData(1, code);
        return isKnown;
    }

    // A line stays blank forever if no row in it knows its code.
    static void expectKnownCodes(TPrimaryGridForm &form)
    {
        for (int page = 0; page < form.pageCount(); ++page) {
            form.showPage(page);
            unfold(form.table());
            const TableModel &table = form.table();
            struct Line {
                const void *rule;
                int detail, code;
                auto operator<=>(const Line &) const = default;
            };
            std::map<Line, QString> blank;
            std::set<Line> answered;
            const auto note = [&](const Line &line, bool isAnswered, const QString &name) {
                if (isAnswered)
                    answered.insert(line);
                else
                    blank[line] = name;
            };
            for (int row = 0; row < table.rowCount() + table.shape().footerRowCount; ++row) {
                const TReflector *const line = table.lineAt(row);
                for (int column = 1; line && column < table.colCount(); ++column) {
                    const CellValue cell = table.at({column, row});
                    const auto &[holder, held] = cell.held;
                    if (!holder || held.code == Cell::Name || cell.column->reals() || cell.column->texts())
                        continue;
                    const bool hasText = !table.spec().look(*cell.row, cell.cell).text.isEmpty(); // in place of a value
                    note({&line->rule, line->detail, held.code}, hasText || knows(*holder, held.code),
                        table.look({0, row}).text);
                }
            }
            const ExportSpec &exported = table.spec().exported;
            for (const SubColumn &column : table.spec().columns) {
                const auto isIn = [&](const ExportLine &line) {
                    const auto hasCode = [&](TVyrItem *row) { return line.codes.front()(*row) == column.code(*row); };
                    return std::ranges::all_of(table.items(), hasCode);
                };
                EXPECT_TRUE(!exported.linesAlone || std::ranges::any_of(exported.lines, isIn))
                    << qPrintable(column.caption) << " is missing in exports";
            }
            for (const ExportLine &line : exported.lines) {
                for (const TVyrItem *row : table.items()) {
                    for (const RowInt &code : line.codes) {
                        if (code(*row) != Cell::Name && line.listed(*row, {1, code(*row)}))
                            note({&line, 0, code(*row)}, knows(*row, code(*row)), line.caption);
                    }
                }
            }
            for (const auto &[line, name] : blank)
                EXPECT_TRUE(answered.contains(line)) << qPrintable(name) << ": no row knows the code " << line.code;
        }
        form.showPage(0);
    }

    // Types, pastes, copies and clears numbers anywhere in it.
    static void enterAtRandom(TPrimaryGridForm &form, std::mt19937 &random, int steps)
    {
        const auto below = [&random](int end) { return int(random() % std::uint32_t(std::max(end, 1))); };
        const auto number = [&] { return NumberText::edited(Fixed::fromRaw(below(900'000))); };
        while (steps-- > 0) {
            form.showPage(below(form.pageCount()));
            unfold(form.table());
            const TableModel &table = form.table();
            form.grid().setCurrent({table.fixedCols() + below(table.colCount() - table.fixedCols()),
                table.fixedRows() + below(table.rowCount() - table.fixedRows())});
            switch (below(4)) {
            case 0: {
                QStringList block;
                for (int line = 0; line < 3; ++line)
                    block += QStringList{number(), number(), QStringLiteral("-"), number()}.join(u'\t');
                QGuiApplication::clipboard()->setText(block.join(u'\n'));
                form.grid().PasteGridSelection();
                break;
            }
            case 1: {
                const QList<ViewButton> commands = dataCommands();
                if (const auto command = commandOf(form, commands[below(int(commands.size()))].text))
                    command->run(form);
                break;
            }
            default:
                if (table.canEdit(form.current()))
                    form.grid().store(std::array{CellText{form.current(), number()}}); // it may be refused
            }
        }
    }

    // Types into the second window what the open cells of the first one show. False: they show the same already.
    static bool copyEntries(TPrimaryGridForm &from, TPrimaryGridForm &to)
    {
        bool changed = false;
        const int shown = from.period(), later = shown + from.periodStep();
        if (from.table().spec().periods == Periods::Current && later <= from.periodChoice().to) { // those come first
            for (TPrimaryGridForm *form : {&from, &to})
                form->setPeriod(later);
            changed = copyEntries(from, to);
            for (TPrimaryGridForm *form : {&from, &to})
                form->setPeriod(shown);
        }
        for (int page = 0; page < from.pageCount(); ++page) {
            for (TPrimaryGridForm *form : {&from, &to}) {
                form->showPage(page);
                unfold(form->table());
            }
            std::vector<CellText> typed;
            for (int row = from.table().fixedRows();
                row < from.table().rowCount() + from.table().shape().footerRowCount; ++row) {
                for (int column = 1; column < from.table().colCount(); ++column) {
                    const GridCell cell{column, row};
                    const QString text = from.table().editText(cell);
                    if (from.table().canEdit(cell) && to.table().canEdit(cell) && to.table().editText(cell) != text)
                        typed.push_back({cell, text});
                }
            }
            changed |= !typed.empty();
            if (!typed.empty())
                to.grid().store(typed);
        }
        return changed;
    }

    // Numbers may differ in the digits that a rate or a share hides.
    static QStringList numbersThatDiffer(TPrimaryGridForm &one, TPrimaryGridForm &other)
    {
        QStringList found;
        for (int page = 0; page < one.pageCount(); ++page) {
            one.showPage(page), other.showPage(page);
            other.grid().setCurrent(one.current()); // some lines are about its row
            const TableModel &table = one.table();
            for (int row = 0; row < table.rowCount() + table.shape().footerRowCount; ++row) {
                for (int column = 1; column < table.colCount(); ++column) {
                    const double first = double(table.shownValue({column, row}).toReal()),
                                 second = double(other.table().shownValue({column, row}).toReal());
                    if (std::abs(first - second) > 0.01 + 1e-4 * std::abs(first))
                        found += QStringLiteral("%1, page %2, %3, column %4: %5 and %6")
                                     .arg(one.GetViewName())
                                     .arg(page)
                                     .arg(table.look({0, row}).text)
                                     .arg(column)
                                     .arg(first)
                                     .arg(second);
                }
            }
        }
        return found;
    }

    // Writes a workbook and a document.
    void expectWholeExport(const TPrimaryGridForm &form)
    {
        const std::vector<Printout> sheets = wholePrintouts(form, ExportTarget::Workbook);
        const QString workbook = folder.filePath(QStringLiteral("window.xlsx"));
        ExportToWorkbook(workbook, sheets, {});
        EXPECT_TRUE(QFile::remove(workbook));

        const QString file = folder.filePath(QStringLiteral("window.docx"));
        const TRTFExportParams params{.File = {file}};
        Ref<IRTFExport> document;
        entryPoint<decltype(GetRTFExport)>(QStringLiteral("Wexmara"), "GetRTFExport")(&params, &document);
        for (const Printout &section : wholePrintouts(form, ExportTarget::Document))
            ExportToDocument(*document, section, {});
        document->SetOpenAfter(false);
        ASSERT_GT(document->GetSectionCount(), 0);
        document->Execute();
        EXPECT_TRUE(QFile::remove(file));
    }

    // The window survives, knows where its cursor is, and shows totals that are up to date.
    void useAtRandom(TPrimaryGridForm &form)
    {
        const int steps =
            qEnvironmentVariableIsSet("TARVIK_STEPS") ? qEnvironmentVariableIntValue("TARVIK_STEPS") : 250;
        shell.improvise = [this](Answers offered) {
            const bool agrees = m_mood() % 4 != 0;
            if (offered.testFlag(Answer::Yes))
                return agrees ? Answer::Yes : Answer::No;
            return agrees ? Answer::Ok : Answer::Cancel;
        };
        const auto isOpen = [lives = QPointer(&form)] { return lives && lives->ViewLink(); };
        RandomUse use(form, std::uint32_t(form.ViewKind()));
        for (int step = 1; step <= steps && isOpen(); ++step) {
            ASSERT_TRUE(form.grid().core().isScrolling(form.current())) << "step " << step << " after " << use.last;
            use.step();
        }
        if (!isOpen())
            return;
        QTest::keyClick(form.focusWidget() ? form.focusWidget() : &form, Qt::Key_Escape);
        const QStringList shown = texts(form);
        form.GetProject().EvaluateAll();
        EXPECT_EQ(differences(shown, texts(form)), QString()) << "a total was out of date";
    }

private:
    // An agreement needs its parties and amounts.
    static void fillBlanks(QDialog &dialog)
    {
        for (QLineEdit *field : dialog.findChildren<QLineEdit *>()) {
            if (field->text().isEmpty() && field->isEnabled())
                QTest::keyClicks(field, QStringLiteral("12"));
        }
    }

    static std::vector<Printout> wholePrintouts(const TPrimaryGridForm &form, ExportTarget target)
    {
        std::vector<Printout> printouts = form.printouts(target);
        EXPECT_FALSE(printouts.empty()) << qPrintable(form.whyNoExport(target));
        for (const Printout &printout : printouts) {
            EXPECT_FALSE(printout.title.contains(QStringLiteral(") ("))) << qPrintable(printout.title);
            for (const PrintTable &table : printout.tables) {
                for (const PrintRow &row : table.rows)
                    EXPECT_EQ(int(row.cells.size()), table.columnCount()) << qPrintable(row.cells.front().text);
            }
        }
        return printouts;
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

    std::mt19937 m_mood{1};
};
