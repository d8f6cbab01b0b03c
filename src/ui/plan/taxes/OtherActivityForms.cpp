#include "TaxViews.h"

#include "model/names/ProfitRows.h"
#include "model/names/TaxRows.h"
#include "model/plan/profit/OperationFamily.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/EcoTables.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/economy/RowCommands.h"

using namespace Qt::StringLiterals;

namespace {

// Other income and expenses. The taxes among them are entered in the window of taxes.
class TIONonRealForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = oneColumn(requireRow(c.project, OperationRow::Result));
        t.foot = {*std::exchange(t.head, std::nullopt)};
        t.columns[0].editable = [](const TVyrItem &row, const Cell &cell) {
            return !isTax(row) && storable(row, cell);
        };
        t.entry.explain([](const TVyrItem &row, const Cell &) {
            if (isExchangeGroup(&row) && !canInsertAt(row))
                return row.HasMark(View::OtherActivity) ? u"Заполняется в строках ниже"_s
                                                        : u"Сумма статей. Развернуть: пробел"_s;
            return isTax(row) ? enteredInWindow(View::Taxes) : QString();
        });
        t.dragging = dragging(static_cast<TOperationFamily &>(*c.project.family(Family::OtherOperations)));
        t.menu = {copiesRow(), clearsRow()};
        addRowCommands(t,
            {.newRow = [](const TVyrItem &) { return NewRow{"TOneDataEcoItem", {EcoFlag::Leaf}}; },
                .parentFor = parentOfNew,
                .rules = insertRules(),
                .canInsert = canInsertAt,
                .canChange = [](const TVyrItem &row) { return !row.IsStandard() && row.CanDelete(); },
                .canRemove = canRemove});
        return t;
    }

private:
    static bool isTax(const TVyrItem &row) { return row.HasEcoFlag(EcoFlag::Tax); }

    static Dragging dragging(TOperationFamily &family)
    {
        return {.reorder = [&family](TVyrItem &row, TVyrItem &target) { family.moveExpense(row, target); },
            .reordered = [&family](const TVyrItem &row) { return family.isExpense(row); }};
    }

    // Rows have one level of rows below them; those that the program fills have none.
    static TVyrItem *parentOfNew(TVyrItem &current)
    {
        if (isTax(current))
            return &requireRow(current, OperationRow::Expenses);
        if (current.HasEcoFlag(EcoFlag::Section))
            return &current;
        const bool takesRows = !current.HasEcoFlag(EcoFlag::Computed) && current.parent()->HasEcoFlag(EcoFlag::Section);
        return takesRows ? &current : current.parent();
    }

    static bool isExchangeGroup(const TVyrItem *row)
    {
        return row && (row->id() == OperationRow::ExchangeGains.id() || row->id() == OperationRow::ExchangeLosses.id());
    }
    static InsertRules insertRules()
    {
        return {
            .parentOf = [](const TVyrItem &row) { return row.HasEcoFlag(EcoFlag::Section) ? nullptr : row.parent(); },
            .returnsByItself = isNotRestored};
    }
    static bool isNotRestored(const TVyrItem &row)
    {
        const bool isAssetSale =
            row.id() == OperationRow::AssetSaleGains.id() || row.id() == OperationRow::AssetSaleLosses.id();
        if (isAssetSale && row.variant()->GetEntType() == Activity::Other) // plans that sell no assets
            return true;
        return row.HasEcoFlag(EcoFlag::Computed) && isExchangeGroup(row.parent());
    }

    // Exchange differences arise on cash and on loans, so two rows fill their group.
    static bool canInsertAt(const TVyrItem &row)
    {
        const auto isFull = [](const TVyrItem *group) {
            return isExchangeGroup(group) && insertRules().restorable(*group).empty();
        };
        return !isFull(&row) && !isFull(row.parent());
    }

    static bool canRemove(const TVyrItem &row)
    {
        const bool isFilled = row.HasEcoFlag(EcoFlag::Computed) && row.GetSum(0, 1, row.lastPeriod()) != Fixed();
        return !isTax(row) && !isFilled;
    }
};

// Receipts and payments that are neither income nor expense.
class TOtherOperForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t{.family = Family::OtherCashFlows};
        for (RowKey key : {OtherCashRow::Receipts, OtherCashRow::Payments})
            t.rows.push_back({.from = &requireRow(c.project, key), .take = Take::Tree, .listed = isOffered});
        t.features = Feature::Outline;
        t.menu = {copiesRow(), clearsRow()};
        return t;
    }

private:
    static bool isOffered(const TVyrItem &row, const Cell &)
    {
        const int activity = row.variant()->GetEntType();
        const bool isSpecial = row.id() == OtherCashRow::Donations.id() || row.id() == OtherCashRow::SocialCosts.id();
        return !row.IsDeleted() && !(isSpecial && (activity == Activity::Services || activity == Activity::Other));
    }
};

class TTPlanUseProfitForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t{.family = Family::ProfitUse};
        for (RowKey key :
            {ProfitUseRow::NetProfit, ProfitUseRow::Total, ProfitUseRow::ToFunds, ProfitUseRow::PaidOut}) {
            TVyrItem &row = requireRow(c.project, key);
            TableModel::openAtFirst(row, ViewKind());
            t.rows.push_back({.from = &row, .take = Take::Tree});
        }
        t.columns = {{.editable = isEnteredAmount}};
        t.features = Feature::Outline;
        t.menu = {copiesRow(), clearsRow()};
        return t;
    }
};

// The rates that are entered for each period.
class TfmRatesForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t{.family = Family::Rates};
        for (RowKey key : {RateRow::Refinancing, RateRow::CurrencyLoans, RateRow::OilTax}) {
            if (TVyrItem *rate = c.project.findRow(key); rate && !rate->IsDeleted())
                t.rows.push_back({.from = rate, .take = Take::Row});
        }
        t.columns[0].kind = [](const TVyrItem &row, const Cell &) {
            return row.id() == RateRow::OilTax.id() ? Kind::Price : Kind::Percent;
        };
        t.unit = OwnUnit{}; // the oil rate is in roubles, whatever the variant's unit
        t.menu = dataCommands();
        return t;
    }
};

} // namespace

void registerOtherActivityForms()
{
    RegisterViewClass<TIONonRealForm>(View::OtherActivity);
    RegisterViewClass<TOtherOperForm>(View::OtherCashFlows);
    RegisterViewClass<TTPlanUseProfitForm>(View::ProfitUse);
    RegisterViewClass<TfmRatesForm>(View::Rates);
}
