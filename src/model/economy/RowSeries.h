#pragma once

#include "model/rows/VyrItem.h"

// One value of a row over the periods, for calculations that read other families. The row is looked up once;
// one that the variant lacks counts 0.
class RowSeries {
public:
    explicit RowSeries(const TVyrItem *row, int code = 0) : m_row(row), m_code(code) { }
    RowSeries(const TVyrObject &asker, RowKey key, int code = 0) : RowSeries(asker.variant()->findRow(key), code) { }

    Fixed operator[](int period) const { return m_row ? m_row->GetData(period, m_code) : Fixed(); }

private:
    const TVyrItem *m_row;
    int m_code;
};

// A sum of such values, written down as its formula reads: SeriesSum(*this).plus(revenue).minus(costs).
class SeriesSum {
public:
    explicit SeriesSum(const TVyrObject &asker) : m_variant(*asker.variant()) { }

    SeriesSum &plus(const TVyrItem *row, int code = 0) { return take(m_added, row, code); }
    SeriesSum &minus(const TVyrItem *row, int code = 0) { return take(m_subtracted, row, code); }
    SeriesSum &plus(RowKey key, int code = 0) { return plus(m_variant.findRow(key), code); }
    SeriesSum &minus(RowKey key, int code = 0) { return minus(m_variant.findRow(key), code); }

    Fixed operator[](int period) const
    {
        Fixed sum;
        for (const RowSeries &term : m_added)
            sum += term[period];
        for (const RowSeries &term : m_subtracted)
            sum = sum - term[period];
        return sum;
    }

    // Makes it the sum of a row, if the variant has that row.
    void storeIn(TVyrItem *target, PeriodRange periods) const
    {
        if (!target)
            return;
        for (int period : periods)
            target->SetData(period, 0, (*this)[period]);
    }

private:
    SeriesSum &take(std::vector<RowSeries> &terms, const TVyrItem *row, int code)
    {
        if (row)
            terms.emplace_back(row, code);
        return *this;
    }

    const VariantContext &m_variant;
    std::vector<RowSeries> m_added, m_subtracted;
};

// The values of periods 0 to the last, for rules that take plain series.
inline std::vector<Fixed> allPeriods(const TVyrItem &row, int code)
{
    std::vector<Fixed> values;
    for (int period = 0; period <= row.lastPeriod(); ++period)
        values.push_back(row.GetData(period, code));
    return values;
}

// The branches and addends of a total that are not deleted; none where the variant lacks that total.
inline std::vector<TVyrItem *> livingRowsBelow(const VariantContext &variant, RowKey total)
{
    const TVyrItem *row = variant.findRow(total);
    std::vector<TVyrItem *> rows = row ? row->rowsBelow() : std::vector<TVyrItem *>();
    std::erase_if(rows, [](const TVyrItem *below) { return below->IsDeleted(); });
    return rows;
}
