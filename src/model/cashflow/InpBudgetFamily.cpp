#include "InpBudgetFamily.h"

#include "FactInputFlowFamily.h"

#include "model/economy/ChildSums.h"
#include "model/objects/ClassRegistry.h"
#include "model/rows/HeaderItem.h"

namespace {

constexpr int budgetLevels[] = {BudgetCode::Federal, BudgetCode::Regional, BudgetCode::Municipal};

class TInpBudgetItem final : public THeaderItem {
public:
    static constexpr const char *ClassName = "TInpBudgetItem";
    using THeaderItem::THeaderItem;

    void evaluate(PeriodRange periods) override
    {
        for (TVyrItem *branch : branches())
            branch->evaluate(periods);
        for (int period : periods) {
            Fixed total;
            for (int code : budgetLevels) {
                if (HasChildren())
                    SetData(period, code, sumBelow(*this, period, code));
                total += GetData(period, code);
            }
            SetData(period, BudgetCode::Total, total);
        }
    }
};

constexpr ValueColumn budgetColumns[] = {
    {.code = BudgetCode::Total, .column = 0, .money = Money::Variant, .entered = false},
    {.code = BudgetCode::Federal, .column = 1, .money = Money::Variant},
    {.code = BudgetCode::Regional, .column = 2, .money = Money::Variant},
    {.code = BudgetCode::Municipal, .column = 3, .money = Money::Variant},
};
constexpr RowClass budgetRowClasses[] = {{TInpBudgetItem::ClassName, makeRow<TInpBudgetItem>, budgetColumns}};

} // namespace

void registerBudget()
{
    registerRows(budgetRowClasses);
    ClassRegistry::add<TInpBudgetFamily>();
}

void TInpBudgetFamily::joined()
{
    const TFamily *patterns = variant()->family(Family::globalOf(Family::Budget));
    for (const TVyrItem *pattern : patterns ? patterns->rows() : std::vector<TVyrItem *>()) {
        ItemParams params;
        pattern->AskParam(params);
        addRow(TInpBudgetItem::ClassName, params);
    }
}

void TInpBudgetFamily::Parse()
{
    TTreeFamily::Parse();
    if (isFromBefore(FlowVersion::FinalForm2011))
        MoveCashFlowValues();
}

void TInpBudgetFamily::Evaluate(int from, int to)
{
    for (TVyrItem *row : rows()) {
        if (!row->parent())
            row->evaluate({std::max(from, 1), to});
    }
}

// Old files kept these amounts in the cash-flow report, in the three rows that follow the one which they split. The
// tenth row after it held what went to no budget.
void TInpBudgetFamily::MoveCashFlowValues()
{
    constexpr int NoBudget = 10;
    auto *report = dynamic_cast<TFactInputFlowFamily *>(variant()->family(Family::CashFlow));
    if (!report)
        return;
    for (TVyrItem *row : rows()) {
        const ImportKey whole = row->importKey();
        if (whole.family != Family::CashFlow)
            continue;
        const auto take = [&](int offset) {
            TDataFactFlowItem *data = report->dataRow(whole.ident + offset);
            if (data)
                data->SetEcoFlags({FlowFlag::Hidden}, true);
            return data;
        };
        for (int code : budgetLevels) {
            const TDataFactFlowItem *part = take(code - BudgetCode::Total);
            for (int period = 1; part && period <= row->lastPeriod(); ++period)
                row->SetData(period, code, part->GetData(period, FlowCode::OfPeriod));
        }
        take(NoBudget);
    }
    SendCommand(report, {.id = Vm::RemoveMarkedRows});
}
