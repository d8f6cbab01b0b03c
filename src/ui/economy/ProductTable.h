#pragma once

#include "EcoTables.h"
#include "RowCommands.h"

// What is made or bought and what is sold, in natural units, with the stock of the current row below. In facts and
// plans. The tables have their transfers, sums of quantities, dragging and exports; a window adds its row commands.
TableSpec productQuantities(const ViewContext &context);
TableSpec goodsQuantities(const ViewContext &context);

// Rows of products, services or goods with the dialog that asks for name, unit and, in plans, VAT.
RowCommands gainCommands(const char *className, const QString &change, const QString &insert, const QString &remove);

// The params of the sum row are those of the first product, which is used in production no more.
ViewButton aggregatesProducts(const std::function<TVyrItem &(TVyrItem &parent, const ItemParams &params)> &build);

// The revenue of other activities, which has no quantities; with its row commands.
TableSpec simpleRevenue(const ViewContext &context, const char *className, const QString &total);
