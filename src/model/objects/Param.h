#pragma once

#include "base/money/Fixed.h"

#include <QDate>
#include <QStringList>

#include <variant>

class NormList;
class TPartnersList;
class TVyrItem;

// The answer of a row or a variant to a query (see Queries.h). A row that is asked for and missing is null.
using Param =
    std::variant<int, Fixed, double, QDate, QString, QStringList, TVyrItem *, const TPartnersList *, const NormList *>;
