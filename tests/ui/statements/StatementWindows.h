#pragma once

#include "tests/ui/EcoWindows.h"

#include "model/names/Views.h"

// Works in the windows of statements, whose lines are known by their codes.
class StatementWindows : public EcoWindows {
protected:
    using Lines = std::vector<std::pair<int, double>>; // code and amount

    TProject &startingAt(PeriodKind kind, QDate start, int periods, bool isFact = true)
    {
        const int months = monthsPerPeriod(kind);
        return *manager->CreateProjectFromParams(wishesFor(
            isFact, ProjectCreateStruct::Production, kind, start.addMonths(months), start.addMonths(periods * months)));
    }

    static int codeAt(const TPrimaryGridForm &form, int row) { return form.table().look({1, row}).text.toInt(); }
    static GridCell lineOf(const TPrimaryGridForm &form, int code, int column = 0)
    {
        for (int row = form.table().fixedRows(); row < form.table().rowCount(); ++row) {
            if (codeAt(form, row) == code)
                return {form.table().fixedCols() + column, row};
        }
        throw std::runtime_error("no line " + std::to_string(code));
    }
    static double amountOf(const TPrimaryGridForm &form, int code, int column = 0)
    {
        return double(form.table().shownValue(lineOf(form, code, column)).toReal());
    }
    static void typeLines(TPrimaryGridForm &form, const Lines &lines, int column = 0)
    {
        for (const auto &[code, amount] : lines) {
            const CellText typed{lineOf(form, code, column), QString::number(amount, 'f', 2)};
            EXPECT_EQ(form.grid().store({&typed, 1}).value_or(Refusal()).why, QString()) << code;
        }
    }
    static void typeAndEnter(TPrimaryGridForm &form, int number) // where the cursor stands
    {
        QTest::keyClicks(&form.grid(), QString::number(number));
        QTest::keyClick(&form.grid(), Qt::Key_Return);
    }
    static QStringList captions(const TPrimaryGridForm &form)
    {
        QStringList texts;
        for (int column = form.table().fixedCols(); column < form.table().colCount(); ++column)
            texts += form.table().look({column, 0}).text.simplified();
        return texts;
    }
};
