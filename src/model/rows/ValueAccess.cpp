#include "ValueAccess.h"

#include "VyrItem.h"

#include <climits>
#include <cmath>

DataType GetDataType(const TVyrItem &row, int code)
{
    const ValueColumn *column = row.columnOf(code);
    return column && column->real ? DataType::Real : DataType::Fixed;
}

Fixed GetValueAsCurrency(const TVyrItem &row, int period, int code) { return row.GetData(period, code); }

double GetValueAsDouble(const TVyrItem &row, int period, int code)
{
    if (GetDataType(row, code) == DataType::Real && PeriodRange{0, row.lastPeriod()}.contains(period))
        return row.realValue(period, row.columnOf(code)->column);
    return double(row.GetData(period, code).toReal());
}

int GetValueAsInteger(const TVyrItem &row, int period, int code)
{
    const long long whole = std::llrint(row.GetData(period, code).toReal());
    return whole >= INT_MIN && whole <= INT_MAX ? int(whole) : 0;
}

void SetValueAsCurrency(TVyrItem &row, int period, int code, Fixed value)
{
    if (GetDataType(row, code) == DataType::Fixed)
        row.SetData(period, code, value);
}

void SetValueAsDouble(TVyrItem &row, int period, int code, double value)
{
    if (GetDataType(row, code) == DataType::Real)
        row.storeReal(period, row.columnOf(code)->column, value);
}

void SetValueAsInteger(TVyrItem &row, int period, int code, int value)
{
    row.SetData(period, code, Fixed::whole(value));
}

void CopyValue(TVyrItem &row, ValuePlace from, ValuePlace to)
{
    if (row.columnOf(from.code) && row.CanStoreValue(to.period, to.code))
        row.SetData(to.period, to.code, row.GetData(from.period, from.code));
}

void CopyValuesTo(const TVyrItem &row, TVyrItem &target)
{
    const int columns = row.rowClass().columnCount();
    if (columns != target.rowClass().columnCount())
        return;
    std::vector<Fixed> block;
    for (int column = 0; column < columns; ++column) {
        for (int period : PeriodRange{0, row.lastPeriod()})
            block.push_back(row.value(period, column));
    }
    target.ExchangeData(block, TVyrItem::Exchange::ToItem);
}

void ClearItemPeriods(TVyrItem &row, int from, int to)
{
    if (from == 0 && to >= row.lastPeriod())
        return row.ClearAllData();
    for (const ValueColumn &column : row.rowClass().columns)
        row.ClearPeriodData(column.code, from, to);
}
