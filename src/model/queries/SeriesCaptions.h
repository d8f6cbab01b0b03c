#pragma once

#include <QString>

class TVyrItem;

// The tables of the analysis in which rows of revenue are asked for captions.
enum AnalysisTable {
    ProductVolumes = 103,
    UnfinishedStocks = 208,
    StockRatios = 209,
    ProductProfitability = 215,
    ProductStructure = 217,
    SemiProductFlow = 220,
    ServiceProfitability = 315,
    ServiceStructure = 317,
    PlannedGoodsVolumes = 121,
    GoodsVolumes = 374,
    GoodsProfitability = 375,
};

// How such a table captions one of the row's lines: "Двери (реализовано)". A line is a value code or a number of the
// table's own. The name alone if it has no caption.
QString captionOfSeries(const TVyrItem &row, int table, int line);
