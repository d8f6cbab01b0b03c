#include "GraphicReflexList.h"

#include "model/statements/FinLocalItems.h"
#include "model/variant/Project.h"

#include <algorithm>

TGraphicReflector::TGraphicReflector(TVyrItem &row, const QString &name, int valueCode) :
    caption(name), kind(row.GetValueKind(valueCode)), code(valueCode), m_row(&row)
{
    updateIdentity();
}

void TGraphicReflector::SetItem(TVyrItem *item)
{
    m_row.point(item);
    updateIdentity();
}

void TGraphicReflector::SetKeepIdentity(bool keep)
{
    m_keepIdentity = keep;
    updateIdentity();
}

void TGraphicReflector::updateIdentity()
{
    if (!m_row && m_keepIdentity)
        return;
    family = m_row && m_row->GetFamily() ? m_row->GetFamily()->GetFamilyNo() : 0;
    id = m_row ? m_row->id() : ItemId();
}

Fixed TGraphicReflector::GetData(int period) const
{
    if (OnGetData)
        return OnGetData(period);
    if (!m_row || kind == Kind::None)
        return {};
    const Fixed value = m_row->GetData(period, code);
    constexpr int FirstShownCode = 200; // from here on rows answer in the unit that is shown
    const bool scaled = variant() && isMoney(kind) && code < FirstShownCode;
    return scaled ? value.inUnits(variant()->GetScaleValue()) : value;
}

QString TGraphicReflector::GetName() const
{
    const auto *indicator = dynamic_cast<const TFinLocalOutItem *>(row());
    const auto *project = dynamic_cast<const TProject *>(variant());
    if (!indicator || !project || !indicator->GetTemplateFlags().has(FinFlag::Annualised))
        return caption;
    const bool isForYear = project->analysis.perPeriod == AnalysisSettings::PerYear;
    return indicator->GetName().trimmed() + (isForYear ? QStringLiteral(" (за год)") : QString());
}

int TGraphicReflector::GetLookUpFromIndex() const
{
    return OnGetFromIndex ? OnGetFromIndex() : variant() ? variant()->GetLookUpFromIndex() : 0;
}

int TGraphicReflector::GetLookUpToIndex() const
{
    return OnGetToIndex ? OnGetToIndex() : variant() ? variant()->GetLookUpToIndex() : 0;
}

int TGraphicReflector::GetLookUpRatio() const
{
    return OnGetRatio ? OnGetRatio() : variant() ? variant()->GetLookUpRatio() : 1;
}

int TGraphicReflector::GetLookUpCount() const
{
    const int shown = (GetLookUpToIndex() - GetLookUpFromIndex()) / std::max(GetLookUpRatio(), 1) + 1;
    return PeriodCount != 0 ? PeriodCount : std::max(shown, 1);
}

int TGraphicReflector::GetMaxDateIndex() const
{
    return OnGetMaxDateIndex ? OnGetMaxDateIndex() : m_row ? m_row->lastPeriod() : 0;
}

QString seriesCaption(const QString &rowName)
{
    const auto start = std::find_if(
        rowName.begin(), rowName.end(), [](QChar c) { return !(c == u' ' || c == u'-' || c == u'.' || c.isDigit()); });
    return start == rowName.end() ? rowName : rowName.sliced(start - rowName.begin());
}
