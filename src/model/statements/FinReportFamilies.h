#pragma once

#include "FinLocalInFamily.h"

// The profit and loss report. Columns: 0 the period, 1 the same period of the year before, both since the year began.
class TFinReportInputFamily final : public TFinLocalInFamily {
public:
    static constexpr const char *ClassName = "TFinReportInputFamily";
    static constexpr int Number = Family::Report;

    TFinReportInputFamily() : TFinLocalInFamily(Number, Family::evaluationOrder(Family::Report), StatementGroup::Report)
    {
    }
    const char *className() const override { return ClassName; }

    bool autoCalc = false; // stored for the analysis programs; here the totals are always worked out

    void CloneTo(TFamily &target) const override;
    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    void check(PeriodRange periods) override;
};

// The addition to the report. It finds rows of the economic data too, under groups from 100 on.
class TFinReportAddInputFamily final : public TFinLocalInFamily {
public:
    static constexpr const char *ClassName = "TFinReportAddInputFamily";
    static constexpr int Depreciation = 8000;

    TFinReportAddInputFamily() :
        TFinLocalInFamily(
            Family::ReportAddition, Family::evaluationOrder(Family::ReportAddition), StatementGroup::ReportAddition)
    {
    }
    const char *className() const override { return ClassName; }

    // While it is on, the family itself fills the depreciation since the year began.
    bool autoDepreciation() const { return m_autoDepreciation; }
    void setAutoDepreciation(bool on);

    TVyrItem *FindItem(ItemId id) const override;
    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &target) const override;

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

private:
    bool m_autoDepreciation = false;
};

// The enterprise's shares.
class TFinStocksInputFamily final : public TFinLocalInFamily {
public:
    static constexpr const char *ClassName = "TFinStocksInputFamily";

    TFinStocksInputFamily() :
        TFinLocalInFamily(Family::Shares, Family::evaluationOrder(Family::Shares), StatementGroup::Shares)
    {
    }
    const char *className() const override { return ClassName; }

    TVyrItem *FindItem(ItemId id) const override;
};
