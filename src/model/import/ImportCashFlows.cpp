#include "Importers.h"

#include "model/cashflow/FactInputFlowFamily.h"
#include "model/statements/FormEdition.h"
#include "model/variant/Project.h"

#include <set>

namespace {

// The line codes of the form of 2000, and the idents of the rows that took their place.
struct OldFlowCode {
    int fileCode, ident;
};
constexpr OldFlowCode CashFlowCodeTable[] = {{10, 100}, {30, 300}, {40, 2100}, {50, 500}, {60, 3700}, {70, 3800},
    {80, 3600}, {85, 3600}, {90, 2300}, {105, 1050}, {110, 1100}, {130, 1500}, {140, 1600}, {150, 1850}, {160, 1900},
    {170, 1550}, {180, 1900}, {190, 2900}, {200, 3000}, {210, 1730}, {220, 1800}, {230, 3900}, {235, 1710},
    {250, 1900}};
constexpr int oldFlowTotals[] = {20, 120, 260}; // all receipts, all payments, the closing balance: no row matches them

std::optional<int> MapCashFlowCode(int fileCode)
{
    const auto found = std::ranges::find(CashFlowCodeTable, fileCode, &OldFlowCode::fileCode);
    return found == std::end(CashFlowCodeTable) ? std::nullopt : std::optional(found->ident);
}

class CashFlowImport {
public:
    CashFlowImport(TProject &project, TFEDFile &file) :
        m_report(dynamic_cast<TFactInputFlowFamily &>(*project.family(Family::CashFlow))),
        m_file(file),
        m_scale(project.GetScaleValue())
    {
    }

    void run()
    {
        for (const FedBlock &block : m_file.blocks) {
            const bool hasOldCodes =
                m_file.version < FedVersion::Materials || block.end < FormEdition::starts()[FormEdition::Form2004].from;
            m_file.forLines(block, u"Денежные средства", [&](const FedLine &line) {
                hasOldCodes ? readOldLine(line, block.period) : readLine(line, block.period);
            });
        }
        for (const auto &[period, column] : m_filledColumns)
            shareOpening(period, column);
        for (const auto &[period, column] : m_filledColumns) {
            completeTotal(*m_report.GetFlowRootRow(period), period, column);
            completeTotal(*m_report.lineAt(period, FlowLine::Closing), period, column);
        }
    }

private:
    // Several old lines may meet in one row.
    void readOldLine(const FedLine &line, int period)
    {
        if (!line.hasFields(2, 2) || !line.hasCode())
            return;
        const int code = line.integer(0).value_or(0);
        if (std::ranges::count(oldFlowTotals, code) > 0)
            return;
        const std::optional<int> ident = MapCashFlowCode(code);
        TCustomFactFlowItem *row = ident ? m_report.lineAt(period, *ident) : nullptr;
        if (!row)
            return line.logUnknown(line.text(0));
        const Fixed before = m_report.amount(*ident, period, FlowCode::Reported);
        put(*row, period, FlowCode::Reported, before + line.amount(1, m_scale));
    }

    void readLine(const FedLine &line, int period)
    {
        if (!line.hasFields(2, 3) || !line.hasCode())
            return;
        TCustomFactFlowItem *row = rowOfCode(line.integer(0).value_or(0), period);
        if (!row || row->isHeading())
            return line.logUnknown(line.text(0));
        for (int column : FlowCode::columns) {
            if (line.given(1 + column))
                put(*row, period, column, line.amount(1 + column, m_scale));
        }
    }

    // Rows that the form of 2003 does not number go by their ident, or by a tenth of it.
    TCustomFactFlowItem *rowOfCode(int code, int period) const
    {
        constexpr int FirstWholeIdent = 1000;
        const int edition = m_report.GetFormEdition(period);
        TCustomFactFlowItem *row = m_report.FindRowByCode(edition, code);
        if (row || edition != FlowEdition::Form2003 || code <= 0 || code >= FlowLine::FirstOfUser)
            return row;
        return m_report.line(edition, code < FirstWholeIdent ? code * 10 : code);
    }

    void put(TCustomFactFlowItem &row, int period, int column, Fixed amount)
    {
        if (amount != Fixed())
            row.SetDeleted(false);
        row.put(period, column, amount);
        m_given.emplace(row.GetIdentNo(), period, column);
        m_filledColumns.emplace(period, column);
    }

    // Each report of a year repeats its opening balance; the variant keeps it with the first one.
    void shareOpening(int period, int column)
    {
        TDataFactFlowItem &opening = *m_report.dataRow(FlowLine::Opening);
        if (const int first = m_report.openingPeriod(period); opening.value(first, column) == Fixed())
            opening.store(first, column, opening.value(period, column));
    }

    // A total that the file gives stays; the checks report it when it disagrees with its parts.
    void completeTotal(TCustomFactFlowItem &row, int period, int column)
    {
        for (TCustomFactFlowItem *part : row.parts())
            completeTotal(*part, period, column);
        if (row.isTotal() && (row.IsAutoTotal() || !m_given.contains({row.GetIdentNo(), period, column})))
            row.put(period, column, row.workedOut(period, column));
    }

    TFactInputFlowFamily &m_report;
    TFEDFile &m_file;
    const long double m_scale;
    std::set<std::tuple<int, int, int>> m_given; // ident, period, column
    std::set<std::pair<int, int>> m_filledColumns; // with their periods first
};

} // namespace

void ImportCashFlows(TProject &project, TFEDFile &file)
{
    if (file.version >= FedVersion::Activities)
        CashFlowImport(project, file).run();
}
