#include "Importers.h"

#include "model/statements/FinLocalInFamily.h"
#include "model/statements/FormEdition.h"
#include "model/variant/Project.h"

namespace {

struct StatementCell {
    TFinLocalInpItem *row;
    int column;
    Fixed value;
};

// The columns that the amounts of a line go to. Until 2011 the balance sheet printed the start of the year first.
std::vector<int> printedColumns(Family::Number statement, QDate end)
{
    enum { Current, YearBefore, TwoYearsBefore };
    if (statement == Family::Report)
        return {Current, YearBefore};
    if (end < FormEdition::starts()[FormEdition::Form2011].from)
        return {YearBefore, Current};
    return {Current, YearBefore, TwoYearsBefore};
}

// The form subtracts uncovered losses, with whatever sign they are written.
Fixed asEntered(Fixed amount, Family::Number statement, int lineCode)
{
    constexpr int LossOfPastYears = 465, LossOfThisYear = 475;
    const bool isLoss = statement == Family::Balance && (lineCode == LossOfPastYears || lineCode == LossOfThisYear);
    return isLoss && amount < Fixed() ? Fixed() - amount : amount;
}

// Lines that the form does not have are skipped without a word.
void importStatement(
    TProject &project, TFEDFile &file, const FedBlock &block, QStringView section, Family::Number statement)
{
    const auto &family = dynamic_cast<const TFinLocalInFamily &>(*project.family(statement));
    const std::vector<int> columns = printedColumns(statement, block.end);
    std::vector<StatementCell> cells;
    file.forLines(block, section, [&](const FedLine &line) {
        const int code = line.integer(0).value_or(0);
        TFinLocalInpItem *row = code != 0 ? family.FindFamilyItemEx(family.section(), code, block.period) : nullptr;
        int field = 0;
        for (int column : columns) {
            if (!row || !line.given(++field))
                continue;
            const long double scale = row->GetValueKind(column) == Kind::Money ? project.GetScaleValue() : 1;
            cells.push_back({row, column, asEntered(line.amount(field, scale), statement, code)});
        }
    });
    // Totals come last: each puts what its parts leave unexplained into one of them.
    std::ranges::stable_partition(
        cells, [&](const StatementCell &cell) { return !cell.row->isComputed(block.period); });
    for (const StatementCell &cell : cells)
        cell.row->SetData(block.period, cell.column, cell.value);
}

} // namespace

void ImportBalanceAndReport(TProject &project, TFEDFile &file)
{
    for (const FedBlock &block : file.blocks) {
        importStatement(project, file, block, u"Баланс", Family::Balance);
        importStatement(project, file, block, u"Отчет", Family::Report);
    }
}
