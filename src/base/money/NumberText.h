#pragma once

#include "Fixed.h"

#include <QString>

#include <optional>

// Numbers as users read and type them, in one format whatever the locale.
namespace NumberText {

struct Separators {
    QChar decimal = u',', thousands = u'\u00a0';
};
const Separators &separators();
void setSeparators(Separators chosen); // ignores a pair that would make numbers unreadable

enum class Grouping { None, Thousands };
QString text(Fixed value, int decimals, Grouping grouping); // halves away from zero

// A number is shown and typed in another unit than it is stored: `stored` of them are `shown` of the others.
// Thousands are {1000}, amounts for one of three months {3}.
struct Unit {
    std::int64_t stored = 1, shown = 1;
};

QString shown(Fixed value, int decimals); // grouped; nothing for what rounds to 0
QString whole(Fixed value); // every decimal that is stored
QString edited(Fixed value, Unit unit = {}); // the same without grouping; 0 for 0

QString real(double value, int decimals); // without grouping
QString editedReal(double value); // twelve digits, without zeros at the end

struct Fault {
    qsizetype position = 0; // of the character that doesn't belong there, from 1
    QString text; // for the user
};

// An empty text is 0. Parsing is exact: what is stored is rounded once, after the unit.
std::optional<Fixed> StrToCurrChecked(QStringView typed, Fault *fault = nullptr, Unit unit = {});
std::optional<double> StrToFloatChecked(QStringView typed, Fault *fault = nullptr);

} // namespace NumberText
