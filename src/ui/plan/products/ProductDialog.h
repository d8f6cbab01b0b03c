#pragma once

#include "ui/economy/RowCommands.h"

// The characteristics of a planned product: name, unit and taxes, what kind of product it is, its use in the
// enterprise's own production, and its work in progress.
DialogSpec productDialog(const ItemEdit &edit);

RowCommands productCommands(const QString &change = QStringLiteral("Изменение характеристик продукции ..."));

Section productUseSection(); // of a single product
