#include "EveryVariant.h"

#include <QLabel>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

// Most numbers that can't be typed in one cell can be typed elsewhere. Who tries is told where.

namespace {

const QString AddsRow = u"Ctrl+Ins"_s, Norms = u"\"Нормы\""_s;

bool saysInLastLine(const TPrimaryGridForm &form, const QString &words)
{
    return std::ranges::any_of(
        form.findChildren<QLabel *>(), [&](const QLabel *label) { return label->text().contains(words); });
}

bool hasCommand(const QList<ViewButton> &commands, const QString &text, QKeySequence keys = {})
{
    return std::ranges::any_of(commands,
        [&](const ViewButton &command) { return text.isEmpty() ? command.keys == keys : command.text == text; });
}

using Answers = std::map<QString, std::vector<GridCell>>; // of locked cells

Answers answersIn(const TableModel &table, const TVyrItem *ofRow = nullptr)
{
    Answers answers;
    for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
        for (int column = table.fixedCols(); column < table.colCount(); ++column) {
            const GridCell cell{column, row};
            if (!table.canEdit(cell) && (!ofRow || table.rowAt(row) == ofRow))
                answers[table.whyLocked(cell)].push_back(cell);
        }
    }
    return answers;
}

bool isAnyAbout(const QString &words, const Answers &answers)
{
    return std::ranges::any_of(answers, [&](const auto &answer) { return answer.first.contains(words); });
}

bool isAnyOpen(const TableModel &table, const TVyrItem *ofRow = nullptr)
{
    for (int row = table.fixedRows(); row < table.rowCount(); ++row) {
        for (int column = 1; column < table.colCount(); ++column) {
            if (table.canEdit({column, row}) && (!ofRow || table.rowAt(row) == ofRow))
                return true;
        }
    }
    return false;
}

QString quoted(const QString &answer)
{
    static const QRegularExpression words(u"\"(.*)\""_s);
    return words.match(answer).captured(1);
}

// A double click on the caption that they name opens the cells.
void expectToOpen(TPrimaryGridForm &form, const QString &answer, const std::vector<GridCell> &cells)
{
    const TableSpec &spec = form.table().spec();
    const auto named = std::ranges::find(spec.columns, quoted(answer), &SubColumn::caption);
    ASSERT_NE(named, spec.columns.end()) << qPrintable(answer);
    const int before = form.GetProject().GetActiveFactor(spec.family);
    form.ViewLink()->SetActiveFactor(spec.family, spec.factors->of(int(named - spec.columns.begin())));
    for (GridCell cell : cells)
        EXPECT_TRUE(form.table().canEdit(cell)) << qPrintable(form.table().look({0, cell.row}).text + u": "_s + answer);
    form.ViewLink()->SetActiveFactor(spec.family, before);
}

// Rows that go by norms lead to them, also in the last line.
void expectWayToNorms(TPrimaryGridForm &form)
{
    const TableModel &table = form.table();
    for (const TVyrItem *row : table.items()) {
        const int line = *table.indexOf(*row);
        if (!table.look({0, line}).underlined)
            continue;
        EXPECT_TRUE(isAnyAbout(Norms, answersIn(table, row))) << qPrintable(row->GetName());
        form.grid().setCurrent({form.current().column, line});
        EXPECT_TRUE(saysInLastLine(form, Norms)) << qPrintable(row->GetName());
    }
}

// Where new rows go below a row into which nothing can be typed, it tells how they are added.
void expectWayToNewRows(TPrimaryGridForm &form, bool (*addRowHere)(TPrimaryGridForm &))
{
    const std::vector<TVyrItem *> rows = form.table().items();
    for (const TVyrItem *row : rows) {
        const Answers answers = answersIn(form.table(), row);
        if (answers.empty() || isAnyOpen(form.table(), row))
            continue;
        form.goTo(*row);
        if (addRowHere(form) && form.currentRow()->parent() == row) {
            EXPECT_TRUE(isAnyAbout(AddsRow, answers)) << qPrintable(row->GetName());
        }
    }
}

} // namespace

TEST_P(EveryVariant, TellsHowRowsAreAddedWhileThereIsNothingToTypeInto)
{
    forEveryWindow([](TPrimaryGridForm &form) {
        const bool takesRows = hasCommand(form.table().spec().menu, {}, Qt::CTRL | Qt::Key_Insert);
        EXPECT_EQ(saysInLastLine(form, AddsRow), takesRows && !isAnyOpen(form.table()))
            << qPrintable(form.GetViewName());
    });
}

TEST_P(EveryVariant, LockedCellsTellWhereTheirNumbersAreEntered)
{
    const auto user = agreeToEverything();
    std::set<QString> windows;
    forEveryWindow([&](TPrimaryGridForm &form) {
        addRow(form);
        pressButtonsOfRows(form);
        windows.insert(viewCaption(form.ViewKind()));
    });
    for (TPrimaryGridForm *form : editableForms()) {
        SCOPED_TRACE(qPrintable(form->GetViewName()));
        form->describeAnew();
        for (int page = 0; page < form->pageCount(); ++page) {
            form->showPage(page);
            unfold(form->table());
            for (const auto &[answer, cells] : answersIn(form->table())) {
                if (answer.startsWith(u"Заполняется в окне"_s)) {
                    EXPECT_TRUE(windows.contains(quoted(answer))) << qPrintable(answer);
                } else if (answer.startsWith(u"Рассчитывается. "_s)) {
                    expectToOpen(*form, answer, cells);
                } else if (answer.contains(u"нажмите"_s)) {
                    EXPECT_TRUE(hasCommand(form->table().spec().buttons, quoted(answer))) << qPrintable(answer);
                }
            }
            if (hasCommand(form->table().spec().buttons, u"Нормы"_s))
                expectWayToNorms(*form);
        }
        form->showPage(0);
        expectWayToNewRows(*form, addRowHere);
    }
}
