#include "FormulaOperands.h"

#include "FinLocalItems.h"

#include "model/families/Family.h"

Fixed FormulaOperands::result(const Formula &formula, int period)
{
    m_formula = &formula;
    return formula.evaluate(*this, period);
}

TVyrItem *FormulaOperands::find(const TVyrItem &row, const Formula::Operand &operand)
{
    const int group = operand.group < 0 ? row.GetGroupNo() : operand.group;
    if (operand.family < 0)
        return row.GetFamily()->FindItem(ItemId::of(group, operand.ident));
    return row.variant()->findRow({operand.family, group, operand.ident});
}

Fixed FormulaOperands::value(std::size_t place, int period) const
{
    const Formula::Operand &operand = m_formula->operands()[place];
    const TVyrItem *found = find(m_row, operand);
    const int code = operand.code < 0 ? m_column : operand.code;
    if (const auto *row = dynamic_cast<const TFinLocalInpItem *>(found))
        return row->currentValue(period, code);
    return found ? found->GetData(period, code) : Fixed();
}
