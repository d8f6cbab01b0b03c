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
void setSeparators(Separators chosen); // passes over a pair with which no number could be read back

enum class Grouping { None, Thousands };
QString text(Fixed value, int decimals, Grouping grouping); // halves away from zero

QString shown(Fixed value, int decimals); // grouped; nothing for what rounds to 0
QString whole(Fixed value); // every decimal that is stored
QString edited(Fixed value); // the same without grouping; 0 for 0

QString real(double value, int decimals); // without grouping
QString editedReal(double value); // twelve digits, without zeros at the end

struct Fault {
    qsizetype position = 0; // of the character that doesn't belong there, from 1
    QString text; // for the user
};

// Nothing typed is 0. A sum is exact, and rounded once where it has more decimals than are stored.
std::optional<Fixed> parse(QStringView typed, Fault *fault = nullptr);
std::optional<double> parseReal(QStringView typed, Fault *fault = nullptr);

} // namespace NumberText
