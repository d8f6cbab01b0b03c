#include "TableLayout.h"

#include "Page.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr int StrongLine = 30;

// Whether it is a row's caption. In a formatted table only those are left-aligned.
bool isCaption(const CellLayout &look) { return look.alignment == IRTFAlignment::Left && !look.vMerge && !look.hMerge; }

} // namespace

int TableLayout::Part::width() const
{
    return std::accumulate(
        columns.begin(), columns.end(), 0, [](int sum, const Column &column) { return sum + column.width; });
}

TableLayout::TableLayout(const IRTFTable &table) :
    m_table(table),
    m_unit(table.GetMeasureUnit()),
    m_fixed(table.GetFixedCols()),
    m_leading(table.GetLeadingCols()),
    m_periods(table.GetPeriods()),
    m_subCols(table.GetSubCols()),
    m_trailing(table.GetTrailingCols()),
    m_headerRows(table.GetHeaderRows()),
    m_bodyEnd(m_headerRows + table.GetBodyRows()),
    m_rows(m_bodyEnd + table.GetFooterRows()),
    m_autoHMerge(table.GetAutoHMerge()),
    m_autoVMerge(table.GetAutoVMerge()),
    m_formatFirstCol(table.GetFormatFirstCol()),
    m_framed(table.IsDataTable() && table.GetFrameBorders()),
    m_bare(!table.IsDataTable() && table.GetPlainNoBorders())
{
    const std::vector<std::vector<int>> parts = split();
    m_widths = widths(parts.front());
    const int textWidth = toTwips(table.GetTextWidth(), m_unit);
    for (const std::vector<int> &indexes : parts) {
        Part part;
        for (int index : indexes)
            part.columns.push_back({index, m_widths[std::size_t(index)]});
        // Columns get their shares on the first part; a later one may hold too much.
        const int fixed = std::accumulate(m_widths.begin(), m_widths.begin() + m_fixed, 0),
                  others = part.width() - fixed;
        for (std::size_t i = std::size_t(m_fixed); fixed + others > textWidth && i < part.columns.size(); ++i)
            part.columns[i].width = std::max(int(qint64(part.columns[i].width) * (textWidth - fixed) / others), 1);
        part.onNewPage = !m_parts.empty() && m_rows > table.GetPageBreakRows();
        if (!m_parts.empty() && table.IsDataTable())
            part.caption = QStringLiteral("Таблица %1 (%2)")
                               .arg(table.GetTableNumber() + 1)
                               .arg(m_parts.size() + 1 == parts.size() ? QStringLiteral("окончание")
                                                                       : QStringLiteral("продолжение"));
        m_parts.push_back(std::move(part));
    }
}

TableLayout::Part TableLayout::whole() const
{
    Part part;
    for (int column = 0; column < int(m_widths.size()); ++column)
        part.columns.push_back({column, m_widths[std::size_t(column)]});
    return part;
}

// Which columns stand on each part.
std::vector<std::vector<int>> TableLayout::split() const
{
    const int room = std::max(m_table.GetColsPerPart() - m_fixed, m_subCols); // beside the fixed columns
    std::vector<std::vector<int>> parts;
    const auto begin = [&] {
        parts.emplace_back(std::size_t(m_fixed));
        std::iota(parts.back().begin(), parts.back().end(), 0);
    };
    int next = m_fixed;
    const auto add = [&](int count) {
        while (count-- > 0)
            parts.back().push_back(next++);
    };

    begin();
    int period = std::min(std::max(room - m_leading, 0) / m_subCols, m_periods);
    add(m_leading + period * m_subCols);
    while (period < m_periods) {
        const int count = std::min(room / m_subCols, m_periods - period);
        begin();
        add(count * m_subCols);
        period += count;
    }
    if (m_trailing > 0) {
        const bool fits = int(parts.back().size()) + m_trailing <= m_fixed + room;
        const bool isFull = parts.size() > 1 && int(parts.back().size()) + m_subCols > m_fixed + room; // of periods
        if (m_table.GetTrailingOwnPart() || !fits || isFull)
            begin();
        add(m_trailing);
    }
    if (parts.size() > 1 && int(parts.front().size()) == m_fixed)
        parts.erase(parts.begin());
    return parts;
}

int TableLayout::share(int column) const
{
    if (column < m_fixed)
        return m_table.GetFixedColWidth(column);
    column -= m_fixed;
    if (column < m_leading)
        return m_table.GetLeadingColWidth(column);
    column -= m_leading;
    if (column >= m_periods * m_subCols)
        return m_table.GetTrailingColWidth(column - m_periods * m_subCols);
    const int own = m_table.GetPeriodColWidth(m_subCols == 1 ? column : column % m_subCols);
    return own >= 0 ? own : m_table.GetPeriodColWidth(0);
}

// The first part fills the text width, and a column is as wide on all parts.
std::vector<int> TableLayout::widths(const std::vector<int> &firstPart) const
{
    const int textWidth = std::max(toTwips(m_table.GetTextWidth(), m_unit), 1);
    std::vector<int> shares;
    const int count = m_table.GetFixedCols() + m_table.GetLeadingCols() + m_table.GetPeriods() * m_table.GetSubCols()
        + m_table.GetTrailingCols();
    for (int column = 0; column < count; ++column)
        shares.push_back(std::clamp(share(column), 0, 1'000'000));
    const auto sum = [&](const auto &columns) {
        return std::accumulate(columns.begin(), columns.end(), 0,
            [&](int before, int column) { return before + shares[std::size_t(column)]; });
    };
    if (firstPart.empty())
        return shares;
    if (sum(firstPart) == 0)
        std::fill(shares.begin(), shares.end(), 1);

    const int unit = textWidth / sum(firstPart);
    std::vector<int> result;
    for (int part : shares)
        result.push_back(std::max(part * unit, 1));
    const auto widest = std::max_element(result.begin(), result.begin() + m_fixed);
    result[m_fixed > 0 ? std::size_t(widest - result.begin()) : std::size_t(firstPart.front())] +=
        textWidth % sum(firstPart);

    if (m_trailing > 0 && m_table.GetTrailingOwnPart()) {
        const std::size_t first = result.size() - std::size_t(m_trailing);
        const int left = textWidth - std::accumulate(result.begin(), result.begin() + m_fixed, 0);
        const int trailing = std::max(std::accumulate(shares.begin() + std::ptrdiff_t(first), shares.end(), 0), 1);
        for (std::size_t column = first; column < result.size(); ++column)
            result[column] = std::max(left / trailing * shares[column], 1);
    }
    return result;
}

IRTFCell::Merge TableLayout::vMerge(const IRTFCell &cell, int row, int column) const
{
    const bool automatic =
        m_autoVMerge && m_headerRows >= 2 && row < m_headerRows && (m_subCols == 1 || !isPeriod(column));
    return !automatic ? cell.GetVMerge() : row == 0 ? IRTFCell::ShowsGroup : IRTFCell::InGroup;
}

IRTFCell::Merge TableLayout::hMerge(const IRTFCell &cell, int row, int column) const
{
    const bool automatic = m_autoHMerge && m_headerRows >= 2 && m_subCols >= 2 && row == 0 && isPeriod(column);
    return !automatic                                         ? cell.GetHMerge()
        : (column - m_fixed - m_leading + 1) % m_subCols == 0 ? IRTFCell::ShowsGroup
                                                              : IRTFCell::InGroup;
}

CellLayout TableLayout::look(const IRTFCell &cell, int row, int column) const
{
    const bool header = row < m_headerRows;
    CellLayout look{
        vMerge(cell, row, column), hMerge(cell, row, column), cell.GetAlignment(), cell.GetIndentLevel(), {}};
    if (m_formatFirstCol) {
        look.alignment = header ? IRTFAlignment::Centre
            : column >= m_fixed ? IRTFAlignment::Right
            : column > 0        ? IRTFAlignment::Centre
                                : IRTFAlignment::Left;
        look.level = 0;
        if (isCaption(look) && cell.GetTextCount() > 0) {
            const QString text = cell.GetText(0)->GetText();
            look.level =
                int(std::find_if(text.begin(), text.end(), [](QChar c) { return c != u' '; }) - text.begin()) / 2;
        }
    }
    if (m_bare)
        return look;
    if (m_framed && (header || column < m_fixed || row >= m_bodyEnd)) {
        look.borders = {StrongLine, StrongLine, StrongLine, StrongLine};
        return look;
    }
    look.borders = {toTwips(cell.GetTopBorder(), m_unit), toTwips(cell.GetLeftBorder(), m_unit),
        toTwips(cell.GetBottomBorder(), m_unit), toTwips(cell.GetRightBorder(), m_unit)};
    if (m_framed && row == m_rows - 1)
        look.borders.bottom = StrongLine;
    if (m_framed && column + 1 == int(m_widths.size()))
        look.borders.right = StrongLine;
    return look;
}

bool TableLayout::isContinued(int row, int column) const
{
    return row > 0 && vMerge(*m_table.GetCell(row, column), row, column) == IRTFCell::InGroup
        && vMerge(*m_table.GetCell(row - 1, column), row - 1, column) != IRTFCell::NotMerged;
}

bool TableLayout::isMergedAway(int row, const Part &part) const
{
    return std::all_of(
        part.columns.begin(), part.columns.end(), [&](const Column &column) { return isContinued(row, column.index); });
}

// A group that parts cut in pieces shows its whole text on each.
void TableLayout::addRuns(TableBox &box, int row, int column) const
{
    const Ref<IRTFRow> cells = m_table.GetRow(row);
    const auto merge = [&](int at) { return hMerge(*cells->GetCell(at), row, at); };
    int first = column, last = column;
    while (first > 0 && merge(first) != IRTFCell::NotMerged && merge(first - 1) == IRTFCell::InGroup)
        --first;
    while (
        merge(last) == IRTFCell::InGroup && last + 1 < cells->GetCellCount() && merge(last + 1) != IRTFCell::NotMerged)
        ++last;
    for (int at = first; at <= last; ++at)
        ::addRuns(box.runs, *cells->GetCell(at));
}

void TableLayout::takeFormat(TableBox &box, const IRTFCell &cell) const
{
    box.indent = toTwips(cell.GetLeftIndent(), m_unit);
    box.rightIndent = toTwips(cell.GetRightIndent(), m_unit);
    box.firstIndent = toTwips(cell.GetFirstIndent(), m_unit);
    box.spaceBefore = toTwips(cell.GetSpaceBefore(), m_unit);
    box.spaceAfter = toTwips(cell.GetSpaceAfter(), m_unit);
    box.shading = cell.GetShading();
    box.verticalText = cell.GetVerticalText();
    box.keepNext = cell.GetKeepNext();
    box.fontSize = cell.GetFontSize();
    box.vAlign = cell.GetVAlign();
}

// The top box of a group takes the texts of the cells below it, and the bottom border of the last one.
void TableLayout::mergeDownwards(TableBox &box, int row, int column, const Part &part) const
{
    for (int below = row + 1; below < m_rows && isContinued(below, column); ++below) {
        const Ref<IRTFCell> lower = m_table.GetCell(below, column);
        box.rows += !isMergedAway(below, part);
        box.borders.bottom = look(*lower, below, column).borders.bottom;
        box.verticalText |= lower->GetVerticalText();
        addRuns(box, below, column);
    }
}

std::vector<TableBox> TableLayout::boxes(int row, const Part &part) const
{
    if (isMergedAway(row, part))
        return {};
    const Ref<IRTFRow> cells = m_table.GetRow(row);
    const std::vector<Column> &columns = part.columns;
    std::vector<TableBox> boxes;
    boxes.reserve(columns.size());
    for (std::size_t i = 0; i < columns.size(); ++i) {
        const CellLayout first = look(*cells->GetCell(columns[i].index), row, columns[i].index);
        TableBox box{.width = columns[i].width};
        CellLayout last = first;
        while (last.hMerge == IRTFCell::InGroup && i + 1 < columns.size()
            && columns[i + 1].index == columns[i].index + 1) {
            const CellLayout next = look(*cells->GetCell(columns[i + 1].index), row, columns[i + 1].index);
            if (next.hMerge == IRTFCell::NotMerged)
                break;
            last = next;
            ++box.columns;
            box.width += columns[++i].width;
        }
        const int column = columns[i].index;
        box.borders = {first.borders.top, first.borders.left, last.borders.bottom, last.borders.right};
        if (m_framed && i + 1 == columns.size())
            box.borders.right = StrongLine;
        box.alignment = last.alignment;
        box.level = last.level;
        takeFormat(box, *cells->GetCell(column));
        if (row < m_headerRows || (last.vMerge && box.vAlign == IRTFCell::Top))
            box.vAlign = IRTFCell::Middle;

        box.continued = last.vMerge == IRTFCell::InGroup && isContinued(row, column);
        if (!box.continued)
            addRuns(box, row, column);
        if (last.vMerge && !box.continued)
            mergeDownwards(box, row, column, part);
        if (m_formatFirstCol && isCaption(first) && !box.runs.isEmpty()) { // the blanks have become an indent
            QString &text = box.runs[0].text;
            text.remove(0, std::find_if(text.begin(), text.end(), [](QChar c) { return c > u' '; }) - text.begin());
        }
        boxes.push_back(std::move(box));
    }
    return boxes;
}
