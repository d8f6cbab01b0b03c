#pragma once

#include "base/money/Fixed.h"

#include <QDate>
#include <QStringList>

#include <variant>

// The answer of a row or a variant to a query (see Queries.h).
using Param = std::variant<int, Fixed, double, QDate, QString, QStringList>;
