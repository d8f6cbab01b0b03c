#include "Queries.h"

#include "model/cashflow/FactInputFlowFamily.h"
#include "model/statements/FinLocalItems.h"

using namespace Qt::StringLiterals;

namespace {

QString nameInAnalysis(const TCustomFactFlowItem &row)
{
    switch (row.GetIdentNo()) {
    case FlowLine::NetFlow: return u"Поток денежных средств за период"_s;
    case FlowLine::Closing: return u"Денежные средства, всего"_s;
    default: return row.GetName().replace(u"Выручка"_s, u"Поступления"_s);
    }
}

} // namespace

std::optional<Param> TFinLocalInpItem::GetParam(int question, int period, int code) const
{
    return question == RowQuery::PrintedSign ? int(isDeduction(period) ? 2 : 1)
                                             : TFinLocalBaseItem::GetParam(question, period, code);
}

std::optional<Param> TCustomFactFlowItem::GetParam(int question, int period, int code) const
{
    constexpr int FlowAnalysis = 118; // the kind of window that asks for a name
    switch (question) {
    case RowQuery::Name: return code == FlowAnalysis ? nameInAnalysis(*this) : GetName();
    case FlowQuery::ProposedCode: return proposedCode();
    case RowQuery::PrintedSign: return isHeading() ? 0 : isOutflow() ? 2 : 1;
    default: return TCustomHeaderItem::GetParam(question, period, code);
    }
}

std::optional<Param> TFactInputFlowFamily::GetParam(int question, int index, int extra) const
{
    switch (question) {
    case FlowQuery::Switches:
        if (extra == 1)
            return QString::number(m_autoCalc);
        return index == 1 ? Param(int(m_cumulative)) : Param(m_cumulative ? u"Y"_s : u"P"_s);
    case FlowQuery::EditionRoot: return static_cast<TVyrItem *>(GetEditionRoot(extra));
    case FlowQuery::EditionOfPeriod: return GetFormEdition(extra);
    case Query::HasUserCashFlowRows: return int(!std::ranges::all_of(rows(), &TVyrItem::IsStandard));
    default: return std::nullopt;
    }
}

void TFactInputFlowFamily::SetParam(int question, int index, int extra, const QString &text)
{
    if (question != FlowQuery::Switches || index != 0)
        return;
    if (extra == 1)
        SetAutoCalc(text.toInt() != 0);
    else if (text == u"Y" || text == u"P")
        SetCumulative(text == u"Y");
}
