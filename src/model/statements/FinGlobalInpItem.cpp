#include "FinGlobalInpItem.h"

namespace {

const Formula none;

Formula parsed(const QString &text) { return text.isEmpty() ? Formula() : Formula::parse(text); }

constexpr RowClass globalRowClasses[] = {
    {"TFinGlobalInpItem", makeRow<TFinGlobalInpItem>, {}},
    {"TFinGlobalUserInpItem", makeRow<TFinGlobalInpItem>, {}},
    {"TFinGlobalOutItem", makeRow<TFinGlobalInpItem>, {}},
};

} // namespace

const Formula &TFinGlobalInpItem::GetFormula(int edition) const
{
    const auto after = m_formulas.upper_bound(edition);
    return after == m_formulas.begin() ? none : std::prev(after)->second;
}

void TFinGlobalInpItem::SetFormula(int edition, const QString &text)
{
    m_formulas[edition] = parsed(text);
    m_attributes[FormulaText].set(edition, text);
}

void TFinGlobalInpItem::SetPlanFormula(const QString &text)
{
    m_planFormula = parsed(text);
    m_planText = text;
}

void TFinGlobalInpItem::SaveHeadToStream(TagWriter &writer) const
{
    TVyrItem::SaveHeadToStream(writer);
    for (TSomeData &attribute : m_attributes)
        attribute.SaveToStream(writer);
    writer.WriteString(m_planText);
}

void TFinGlobalInpItem::LoadHeadFromStream(TagReader &reader)
{
    TVyrItem::LoadHeadFromStream(reader);
    for (TSomeData &attribute : m_attributes)
        attribute.LoadFromStream(reader);
    m_formulas.clear();
    const TSomeData &texts = m_attributes[FormulaText];
    for (int edition = 0; edition < texts.Count(); ++edition) {
        if (texts.GetItem(edition))
            m_formulas[edition] = parsed(texts.nearest<QString>(edition));
    }
    SetPlanFormula(reader.ReadString());
}

void registerGlobalStatementRows() { registerRows(globalRowClasses); }
