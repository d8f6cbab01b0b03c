#pragma once

#include "model/rows/RowPointer.h"

#include <functional>
#include <list>

// One line of a chart: the values of a row that was marked in a table.
class TGraphicReflector final {
public:
    TGraphicReflector(TVyrItem &row, const QString &caption, int code);

    TVyrItem *row() const { return m_row; } // nothing when it has ended
    Fixed GetData(int period) const; // money in the variant's unit
    QString GetName() const; // the caption, but for indicators that are worked out for a year

    // Its periods: those that the variant shows, unless the chart has its own.
    int GetLookUpFromIndex() const;
    int GetLookUpToIndex() const;
    int GetLookUpRatio() const;
    int GetLookUpCount() const;
    int GetMaxDateIndex() const;
    std::function<int()> OnGetFromIndex, OnGetToIndex, OnGetRatio, OnGetMaxDateIndex;
    int PeriodCount = 0; // 0: as many as are shown

    void SetItem(TVyrItem *row);
    void SetKeepIdentity(bool keep); // at first the row's numbers outlive it
    int family = 0;
    ItemId id = {};

    QString caption;
    Kind kind = Kind::Money;
    int code = 0;
    std::function<Fixed(int period)> OnGetData; // in place of the row's values

private:
    const VariantContext *variant() const { return m_row ? m_row->variant() : nullptr; }

    void updateIdentity();

    RowPointer m_row;
    bool m_keepIdentity = true;
};

// What a table hands to the chart of its marked rows.
class TGraphicReflexList {
public:
    QString caption = {}, axisCaption = {}, title = {};
    int viewKind = 0, valueColumn = 0, page = 0;
    int itemFamily = 0; // of the row to which the whole window is bound
    ItemId itemId = {};
    bool money = true; // the axis shows the currency; else the row's unit
    bool onDates = false; // the values are states at the ends of periods
    std::list<TGraphicReflector> series = {};
};

QString seriesCaption(const QString &rowName); // without the numbering at its beginning
