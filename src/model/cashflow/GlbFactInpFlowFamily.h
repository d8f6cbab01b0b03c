#pragma once

#include "model/families/GlbFamily.h"

// An edition of the cash-flow report, and the date from which it holds, counted by the day after a period's last.
struct FlowFormEdition {
    int code;
    QDate start;
    bool operator==(const FlowFormEdition &) const = default;
};

// The editions of the cash-flow report and the rows of each, from which variants take theirs.
class TGlbFactInpFlowFamily final : public TGlbFamily {
public:
    static constexpr const char *ClassName = "TGlbFactInpFlowFamily";
    static constexpr int Number = Family::globalOf(Family::CashFlow);

    TGlbFactInpFlowFamily() : TGlbFamily(Number) { }
    const char *className() const override { return ClassName; }

    static std::vector<FlowFormEdition> officialEditions();
    const std::vector<FlowFormEdition> &dateRecords() const { return m_records; } // by their dates
    void AddDateRecord(int code, QDate start);
    void ClearRecords() { m_records.clear(); }

    // The records are never written. A file without any has the official ones.
    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

private:
    std::vector<FlowFormEdition> m_records = officialEditions();
};
