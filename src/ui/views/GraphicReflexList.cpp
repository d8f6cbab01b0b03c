#include "GraphicReflexList.h"

#include "model/objects/Family.h"

#include <algorithm>

TGraphicReflector::TGraphicReflector(TVyrItem &row, const QString &name, int valueCode) :
    family(row.GetFamily() ? row.GetFamily()->GetFamilyNo() : 0),
    id(row.id()),
    caption(name),
    kind(row.GetValueKind(valueCode)),
    code(valueCode),
    m_row(&row)
{
}

Fixed TGraphicReflector::GetData(int period) const
{
    if (OnGetData)
        return OnGetData(period);
    if (!m_row || kind == Kind::None)
        return {};
    const Fixed value = m_row->GetData(period, code);
    const VariantContext *variant = m_row->variant();
    const bool scaled = variant && isMoney(kind);
    return scaled ? value.inUnits(variant->GetScaleValue()) : value;
}

QString seriesCaption(const QString &rowName)
{
    const auto start = std::find_if(
        rowName.begin(), rowName.end(), [](QChar c) { return !(c == u' ' || c == u'-' || c == u'.' || c.isDigit()); });
    return start == rowName.end() ? rowName : rowName.sliced(start - rowName.begin());
}
