#pragma once

#include "base/money/Fixed.h"

#include <QDate>
#include <QString>

#include <variant>

// What rows and variants answer to questions that others ask by number.
using Param = std::variant<int, Fixed, QDate, QString>;
