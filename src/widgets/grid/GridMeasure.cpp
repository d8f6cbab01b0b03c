#include "GridMeasure.h"

#include "GridPainter.h"

#include <QFontMetrics>
#include <QRegularExpression>

int GridMeasure::widthOf(const CellLook &look)
{
    int &width = m_widths[{look.text, look.bold}];
    if (width == 0 && !look.text.isEmpty())
        width = QFontMetrics(look.bold ? m_theme.bold : m_theme.font).size(0, look.text).width(); // of its longest line
    return width;
}

int GridMeasure::heightOf(const CellLook &look, int width)
{
    if (widthOf(look) <= width && !look.text.contains(u'\n'))
        return m_theme.lineHeight;
    const QFontMetrics metrics(look.bold ? m_theme.bold : m_theme.font);
    return metrics.boundingRect(0, 0, width, 0, Qt::TextWordWrap, look.text).height();
}

int GridMeasure::nameWidth()
{
    int widest = 0;
    for (int row = 0; row < m_core.rowCount() + m_core.shape().footerRowCount; ++row) {
        const int around = m_core.colWidth(0)
            - GridPainter::nameRect({0, 0, m_core.colWidth(0), 0}, m_source.outline(row), m_theme).width();
        widest = std::max(widest, widthOf(m_source.look({0, row})) + around);
    }
    return widest;
}

int GridMeasure::captionWidth(int column)
{
    int widest = 0;
    for (int row = 0; row < m_core.shape().fixedRows; ++row) {
        const CellLook caption = m_source.look({column, row});
        for (const QString &word : caption.text.split(QRegularExpression(QStringLiteral("\\s")), Qt::SkipEmptyParts))
            widest = std::max(widest, widthOf({.text = word, .bold = caption.bold}));
    }
    return widest + 2 * GridTheme::Padding;
}

int GridMeasure::shownWidth(int column)
{
    int widest = m_theme.lineHeight;
    for (int same : m_core.shownColumns()) {
        const bool isAlike = same == column
            || (std::min(same, column) >= m_core.shape().fixedCols
                && m_core.subColumn(same) == m_core.subColumn(column));
        for (int row : isAlike ? m_core.shownRows() : std::vector<int>())
            widest = std::max(widest, widthOf(m_source.look({same, row})));
    }
    return widest + 2 * GridTheme::Padding;
}

int GridMeasure::nameHeight(int row)
{
    const QRect room = GridPainter::nameRect({0, 0, m_core.colWidth(0), 0}, m_source.outline(row), m_theme);
    return heightOf(m_source.look({0, row}), room.width());
}

int GridMeasure::captionHeight(int row, int columns)
{
    int height = m_theme.lineHeight * (row == GridCell::Header ? 1 : m_core.shape().captionLines);
    for (int column = 0; column < columns; ++column) {
        if (row == GridCell::Header && m_core.subColumn(column) > 0)
            continue;
        const int width = row == GridCell::Header ? m_core.groupWidth(column) : m_core.colWidth(column);
        height = std::max(height, heightOf(m_source.look({column, row}), width - 2 * GridTheme::Padding));
    }
    return height;
}

void GridMeasure::fitRowHeights()
{
    const GridShape &shape = m_core.shape();
    if (shape.showHeader)
        m_core.setRowHeight(GridCell::Header, captionHeight(GridCell::Header, m_core.colCount()) + 2 * GridTheme::Gap);
    for (int row = 0; row < m_core.rowCount() + shape.footerRowCount; ++row) {
        const bool isCaption = row < shape.fixedRows;
        const int height = isCaption
            ? captionHeight(row, std::min(shape.fixedCols + shape.headerPeriod, m_core.colCount()))
            : nameHeight(row);
        m_core.setRowHeight(row, height + 2 * GridTheme::Gap);
    }
}
