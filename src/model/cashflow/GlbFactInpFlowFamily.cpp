#include "GlbFactInpFlowFamily.h"

#include "InputFlowItems.h"

#include "model/statements/FormEdition.h"

std::vector<FlowFormEdition> TGlbFactInpFlowFamily::officialEditions()
{
    return {{FlowEdition::Form2003, FormEdition::starts()[FormEdition::Form2000].from},
        {FlowEdition::Form2011, FormEdition::starts()[FormEdition::Form2011].from}};
}

void TGlbFactInpFlowFamily::AddDateRecord(int code, QDate start)
{
    m_records.insert(std::ranges::upper_bound(m_records, start, {}, &FlowFormEdition::start), {code, start});
}

void TGlbFactInpFlowFamily::LoadHeadFromStream(TagReader &reader)
{
    constexpr double LastDay = 2958465; // 31 December 9999
    TGlbFamily::LoadHeadFromStream(reader);
    ClearRecords();
    for (int left = isFromBefore(FlowVersion::Editions) ? 0 : reader.ReadInteger(); left > 0; --left) {
        const auto code = reader.readRaw<std::int32_t>();
        const auto day = reader.readRaw<double>();
        reader.readRaw<std::int64_t>(); // two periods, which only a variant can know
        if (!(day >= 0 && day <= LastDay))
            throw EReadError();
        AddDateRecord(code, QDate(1899, 12, 30).addDays(qint64(day)));
    }
    if (m_records.empty())
        m_records = officialEditions();
}

void TGlbFactInpFlowFamily::SaveHeadToStream(TagWriter &writer) const
{
    TGlbFamily::SaveHeadToStream(writer);
    writer.WriteInteger(0);
}
