#include "StatementWindows.h"

#include <QClipboard>
#include <QFile>

using namespace Qt::StringLiterals;

// annual-reports.tsv has the reports and cash flows of three made-up enterprises, a column for each.

namespace {

enum Reporter {
    Combine = 1, // large, and fills nearly every line
    Shipyard, // makes a loss, and counts in millions
    Trust, // has no revenue, and gives only some of the lines of two totals
};

using Figures = std::map<std::pair<int, int>, double>; // by line code and column

Figures reportedBy(int enterprise)
{
    QFile file(QStringLiteral(TESTS "/ui/statements/annual-reports.tsv"));
    EXPECT_TRUE(file.open(QIODevice::ReadOnly));
    Figures figures;
    for (file.readLine(); !file.atEnd();) {
        const QList<QByteArray> cells = file.readLine().trimmed().split('\t');
        figures[{cells[0].toInt(), cells[1].toInt()}] = cells[1 + enterprise].toDouble();
    }
    return figures;
}

class AnnualReport : public StatementWindows, public testing::WithParamInterface<Reporter> {
protected:
    static bool isTotal(int code) { return code % 100 == 0 || (code > 4000 && code < 4400 && code % 10 == 0); }

    // One block for the whole table, with empty cells in the lines that aren't wanted.
    void paste(TPrimaryGridForm &form, const std::function<bool(int code)> &wanted)
    {
        QString block;
        for (int row = form.table().fixedRows(); row < form.table().rowCount(); ++row) {
            const int code = codeAt(form, row);
            for (int column : {0, 1}) {
                const double amount = wanted(code) ? figures[{code, column}] : 0;
                block += (amount != 0 ? QString::number(qint64(amount)) : QString()) + (column == 0 ? u'\t' : u'\n');
            }
        }
        QGuiApplication::clipboard()->setText(block);
        form.grid().setCurrent({form.table().fixedCols(), form.table().fixedRows()});
        form.grid().PasteGridSelection();
    }
    void expectReported(const TPrimaryGridForm &form, int thousands)
    {
        for (const auto &[cell, amount] : figures) {
            if (cell.first / 1000 == thousands) {
                EXPECT_EQ(amountOf(form, cell.first, cell.second), amount) << "line " << cell.first;
            }
        }
    }

    Figures figures = reportedBy(GetParam());
};

} // namespace

TEST_P(AnnualReport, GetsItsTotalsFromItsLines)
{
    ProjectCreateStruct wishes =
        wishesFor(true, ProjectCreateStruct::Production, PeriodKind::Year, {2016, 1, 1}, {2016, 1, 1});
    wishes.ScaleID = GetParam() == Shipyard ? 6 : 3;
    wishes.ScaleValue = std::pow(10, wishes.ScaleID);
    const TProject &project = *manager->CreateProjectFromParams(wishes);

    TPrimaryGridForm &report = window(View::Report), &flows = window(View::CashFlow);
    const auto isLine = [](int code) { return !isTotal(code); };
    paste(report, isLine);
    paste(flows, isLine);
    const bool isIncomplete = GetParam() == Trust;
    if (isIncomplete)
        typeLines(flows, {{4120, figures[{4120, 0}]}, {4310, figures[{4310, 0}]}});
    expectReported(report, 2);
    expectReported(flows, 4);

    const auto expectProblems = [&] {
        const TFamily &family = *project.family(Family::CashFlow);
        ASSERT_EQ(family.errors.GetCount(), isIncomplete ? 2 : 0);
        EXPECT_EQ(family.warnings.GetCount() + project.family(Family::Report)->warnings.GetCount(), 0);
        for (int i = 0; i < family.errors.GetCount(); ++i)
            EXPECT_TRUE(family.errors[i].Text.simplified().contains(i == 0 ? u"на 7 373" : u"на 1 325 000"))
                << qPrintable(family.errors[i].Text);
    };
    expectProblems();
    picture(report, u"report-%1"_s.arg(int(GetParam())));
    picture(flows, u"flows-%1"_s.arg(int(GetParam())));

    shell.answers = {Answer::Yes};
    choose(flows, u"Удаление по периоду"_s);
    EXPECT_EQ(amountOf(flows, 4500), 0);
    paste(flows, [](int) { return true; });
    expectReported(flows, 4);
    expectProblems();
}

INSTANTIATE_TEST_SUITE_P(MadeUp, AnnualReport, testing::Values(Combine, Shipyard, Trust));
