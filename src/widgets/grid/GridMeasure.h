#pragma once

#include "GridCore.h"
#include "GridSource.h"
#include "GridTheme.h"

#include <QHash>

// Measures the texts of a grid. Widths of names are cached, so folding or editing measures only new ones.
class GridMeasure {
public:
    GridMeasure(GridCore &core, const GridSource &source, const GridTheme &theme) :
        m_core(core), m_source(source), m_theme(theme)
    {
    }

    void forget() { m_widths.clear(); } // call after a font change
    int nameWidth(); // of the widest name, with its place in the outline
    int captionWidth(int column); // of the longest word above a column
    int shownWidth(int column); // of the widest text on the screen, in every period
    void fitRowHeights(); // captions and long names wrap, and their rows grow

private:
    int widthOf(const CellLook &look);
    int heightOf(const CellLook &look, int width);
    int nameHeight(int row);
    int captionHeight(int row, int columns);

    GridCore &m_core;
    const GridSource &m_source;
    const GridTheme &m_theme;
    QHash<std::pair<QString, bool>, int> m_widths; // of a text, plain or bold
};
