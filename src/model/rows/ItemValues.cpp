#include "UnknownCode.h"
#include "VyrItem.h"

#include <algorithm>
#include <bit>

static_assert(std::is_trivially_copyable_v<Fixed> && sizeof(Fixed) == 8, "blocks are stored as they lie in memory");

void TVyrItem::setPeriods(int lastPeriod)
{
    const std::size_t columns = std::size_t(m_class.columnCount()), before = std::size_t(m_lastPeriod + 1);
    m_lastPeriod = std::max(lastPeriod, 0);
    const std::size_t count = std::size_t(m_lastPeriod + 1);
    std::vector<Fixed> values(columns * count);
    if (!m_values.empty()) {
        for (std::size_t column = 0; column < columns; ++column)
            std::copy_n(m_values.begin() + std::ptrdiff_t(column * before), std::min(before, count),
                values.begin() + std::ptrdiff_t(column * count));
    }
    m_values = std::move(values);
}

void TVyrItem::findFilledColumns()
{
    for (int column = 0; cell(0, column) < m_values.size(); ++column) {
        if (std::ranges::any_of(cells(column), [](Fixed number) { return number != Fixed(); }))
            m_filledColumns |= bitOf(column);
    }
}

void TVyrItem::storeZeros(PeriodRange periods, int column)
{
    if (!holdsNothing(column))
        storeEach(periods, column, [](int) { return Fixed(); });
}

Fixed TVyrItem::GetData(int period, int code) const
{
    const ValueColumn *column = columnOf(code);
    if (!column && onUnknownCode)
        onUnknownCode(*this);
    if (!column || period < 0 || period > m_lastPeriod)
        return {};
    return column->real ? Fixed::fromReal(realValue(period, column->column)).value_or(Fixed())
                        : value(period, column->column);
}

void TVyrItem::SetData(int period, int code, Fixed value)
{
    const ValueColumn *column = columnOf(code);
    if (!column)
        return;
    if (column->real)
        storeReal(period, column->column, double(value.toReal()));
    else
        store(period, column->column, value);
}

Kind TVyrItem::GetValueKind(int code) const
{
    const ValueColumn *column = columnOf(code);
    return column && (m_flags & NoValues) == 0 ? column->kind : Kind::None;
}

bool TVyrItem::CanStoreValue(int period, int code) const
{
    const ValueColumn *column = columnOf(code);
    return column && column->entered && !HasChildren() && period >= column->firstPeriod && period <= m_lastPeriod;
}

bool TVyrItem::isTyped(int period, int column) const
{
    return value(period, column) != Fixed() && !HasEcoFlag(EcoFlag::Computed)
        && std::ranges::any_of(m_class.columns,
            [&](const ValueColumn &place) { return place.column == column && CanStoreValue(period, place.code); });
}

double TVyrItem::realValue(int period, int column) const { return std::bit_cast<double>(value(period, column).raw()); }

bool TVyrItem::storeReal(int period, int column, double value)
{
    return store(period, column, Fixed::fromRaw(std::bit_cast<std::int64_t>(value)));
}

bool TVyrItem::change(int period, int column, Fixed value)
{
    const ValueColumn *const place = m_class.column(column);
    if (!place || period < place->firstPeriod)
        return false;
    VariantContext *const context = variant();
    const bool edit = !IsUpdating() && context && context->followsEdits();
    const UpdateLock lock(*this);
    m_values[cell(period, column)] = value;
    m_filledColumns |= bitOf(column);
    if (context)
        context->rowChanged(*this, period, column);
    if (edit)
        stored(period, column);
    return true;
}

void TVyrItem::SetNewUnitValue(int unit, double factor)
{
    if (unit == GetUnitCode())
        return;
    SetUnitCode(unit);
    for (TVyrItem *branch : branches())
        branch->SetNewUnitValue(unit, factor);
    if (!branches().empty() || !(factor > 0))
        return;
    const UpdateLock lock(*this);
    for (const ValueColumn &column : m_class.columns) {
        if (&column != m_class.column(column.column) || column.real
            || (column.role != Role::Quantity && column.role != Role::Price))
            continue;
        const long double times = column.role == Role::Quantity ? factor : 1 / static_cast<long double>(factor);
        for (int period = column.firstPeriod; period <= m_lastPeriod; ++period)
            store(period, column.column,
                Fixed::nearest(static_cast<long double>(value(period, column.column).raw()) * times));
    }
}

Fixed TVyrItem::GetSum(int code, int from, int to) const
{
    Fixed sum;
    for (int period = std::max(from, 0); period <= std::min(to, m_lastPeriod); ++period)
        sum += GetData(period, code);
    return sum;
}

Fixed TVyrItem::GetIntervalValue(int code, int from, int to) const
{
    const bool last = to - 1 <= from || (m_flags & AtEndOfInterval) != 0; // a state, no flow
    return last ? GetData(to, code) : GetSum(code, from + 1, to);
}

void TVyrItem::ClearAllData()
{
    std::fill(m_values.begin(), m_values.end(), Fixed());
    m_filledColumns = 0;
    reshaped();
}

void TVyrItem::CopyPeriodData(int code, int from, int to)
{
    if (IsDeleted() || from >= to)
        return;
    for (TVyrItem *branch : branches())
        branch->CopyPeriodData(code, from, to);
    if (branches().empty())
        enterPeriods(code, {from + 1, to}, GetData(from, code));
}

void TVyrItem::ClearPeriodData(int code, int from, int to)
{
    if (IsDeleted())
        return;
    for (TVyrItem *branch : branches())
        branch->ClearPeriodData(code, from, to);
    if (branches().empty())
        enterPeriods(code, {from, to}, Fixed());
}

void TVyrItem::ClearColumnAll(int code, int from, int to)
{
    if (IsDeleted())
        return;
    for (TVyrItem *branch : branches())
        branch->ClearPeriodData(code, from, to);
    for (int period : PeriodRange{from, to})
        SetData(period, code, Fixed());
}

bool TVyrItem::ExchangeData(std::span<Fixed> block, Exchange direction)
{
    if (block.size() != m_values.size())
        return false;
    if (direction == Exchange::FromItem) {
        std::ranges::copy(m_values, block.begin());
    } else {
        std::ranges::copy(block, m_values.begin());
        findFilledColumns();
        reshaped();
    }
    return true;
}

void TVyrItem::enterPeriods(int code, PeriodRange periods, Fixed value)
{
    for (int period : periods) {
        if (CanStoreValue(period, code))
            SetData(period, code, value);
    }
}

bool TVyrItem::hasStoredValues() const
{
    const VariantContext *context = variant();
    return !m_values.empty() && m_lastPeriod > 0 && context && !context->GetIsCreateNewProject();
}

void TVyrItem::SaveHeadToStream(TagWriter &writer) const
{
    TItemStub::SaveHeadToStream(writer);
    writer.WriteInteger(std::bit_cast<std::int32_t>(m_flags));
    if (!hasStoredValues())
        return;
    const int columns = m_class.storedColumnCount();
    writer.WriteInteger(columns);
    writer.writeRaw(m_values.data(), std::size_t(columns) * std::size_t(m_lastPeriod + 1) * sizeof(Fixed));
}

void TVyrItem::LoadHeadFromStream(TagReader &reader)
{
    TItemStub::LoadHeadFromStream(reader);
    m_flags = oldFlags(std::bit_cast<std::uint32_t>(reader.ReadInteger()));
    if (!hasStoredValues())
        return;
    constexpr int ColumnCountAdded = 27; // format version
    const bool told = !isFromBefore(ColumnCountAdded);
    const int most = m_class.storedColumnCount();
    const int columns = told    ? reader.ReadInteger()
        : m_class.storedColumns ? m_class.storedColumns(fileVersion())
                                : most;
    const int least = told ? std::min(most, 1) : 0; // rows without values would claim more memory than the file has
    if (columns < least || columns > most)
        throw EReadError();
    reader.readRaw(m_values.data(), std::size_t(columns) * std::size_t(m_lastPeriod + 1) * sizeof(Fixed));
    findFilledColumns();
}
