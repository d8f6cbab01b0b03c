#pragma once

#include "base/money/Fixed.h"

class TVyrItem;

// The values of any row, for callers that don't know its class.

enum class DataType { Fixed = 1, Real = 2 };
DataType GetDataType(const TVyrItem &row, int code);

// The getters convert. Of the setters only the last one does: the others ignore a value of the other type.
Fixed GetValueAsCurrency(const TVyrItem &row, int period, int code);
double GetValueAsDouble(const TVyrItem &row, int period, int code);
int GetValueAsInteger(const TVyrItem &row, int period, int code); // 0 for a value that does not fit
void SetValueAsCurrency(TVyrItem &row, int period, int code, Fixed value);
void SetValueAsDouble(TVyrItem &row, int period, int code, double value);
void SetValueAsInteger(TVyrItem &row, int period, int code, int value);

struct ValuePlace {
    int period, code;
};
void CopyValue(TVyrItem &row, ValuePlace from, ValuePlace to); // only to where a value can be entered
void CopyValuesTo(const TVyrItem &row, TVyrItem &target); // all cells, if the target has the same columns and periods
void ClearItemPeriods(TVyrItem &row, int from, int to); // what can be entered; over all periods, every cell
