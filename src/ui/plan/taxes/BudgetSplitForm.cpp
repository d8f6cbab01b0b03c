#include "TaxViews.h"

#include "base/money/Percent.h"
#include "model/economy/TaxRate.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

// How each tax is split between the three budgets: by their shares, or by their parts of the rate.
class TAssessmentTaxForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t{.family = Family::Taxes, .nameCaption = u"Наименование налога"_s};
        if (!c.project.GetOptionE())
            addTax(t, c.project.findRow(TaxRow::Vat));
        for (RowKey key : {TaxRow::InCosts, TaxRow::InOtherExpenses, TaxRow::FromProfit}) {
            TVyrItem &group = requireRow(c.project, key);
            if (group.HasChildren())
                t.rows.push_back({.from = &group, .take = Take::Row, .codes = NoValues});
            t.rows.push_back({.from = &group, .listed = isSplit, .level = 1});
        }
        addTax(t, c.project.findRow(TaxRow::IncomeTax));
        addTax(t, c.project.findRow(TaxRow::Excise));

        t.columns = {budget(u"Федеральный, "_s, TaxCode::FederalShare),
            budget(u"Региональный, "_s, TaxCode::RegionalShare), budget(u"Местный, "_s, TaxCode::LocalShare)};
        t.look = [byRates = m_byRates](const TVyrItem &row, const Cell &cell) {
            RowLook look = row.id() == TaxRow::Vat.id() ? RowLook{.name = row.GetName()} : ecoLook(row, cell);
            if (!byRates && cell.code != Cell::Name && row.GetData(cell.period, cell.code) == Fixed())
                look.text = u"0"_s;
            return look;
        };
        t.entry.entering = [](TVyrItem &, const Cell &) { }; // a share is neither the sum nor the rate
        t.buttons = {
            mode(false, u"По долям"_s, u"По долям в бюджете"_s), mode(true, u"По ставкам"_s, u"По ставкам налога"_s)};
        t.menu = dataCommands();
        return t;
    }

private:
    static void addTax(TableSpec &t, TVyrItem *tax)
    {
        if (tax)
            t.rows.push_back({.from = tax, .take = Take::Row});
    }

    static bool isSplit(const TVyrItem &row, const Cell &)
    {
        return !row.IsDeleted() && row.id() != CostRow::VatInCosts.id();
    }

    // One percentage for the whole tax, which VAT, excise and the mineral tax do not have.
    static bool hasOneRate(const TVyrItem &row)
    {
        if (row.HasAnyEcoFlag({EcoFlag::CommonUnit, EcoFlag::SumOnly}))
            return false;
        return row.GetGroupNo() != RowGroup::Auxiliary || row.id() == TaxRow::IncomeTax.id();
    }

    static Fixed percentRate(const TVyrItem &row, int period)
    {
        return row.GetData(period, TaxCode::Rate) / TaxRate::OnePercent;
    }

    static double partOfRate(const TVyrItem &row, const Cell &cell)
    {
        return double(percentOf(percentRate(row, cell.period), row.GetData(cell.period, cell.code)).toReal());
    }

    // A tax that has no rate yet gets the one of which this is the budget's part.
    static void setPartOfRate(TVyrItem &row, const Cell &cell, double typed)
    {
        if (!storable(row, cell))
            return;
        const Fixed whole = Fixed::whole(100), part = Fixed::fromReal(typed).value_or(Fixed());
        const Fixed rate = percentRate(row, cell.period);
        if (rate != Fixed() || part == Fixed())
            return row.SetData(cell.period, cell.code, Fixed::muldiv(part, whole, rate));
        if (row.GetData(cell.period, cell.code) == Fixed())
            row.SetData(cell.period, cell.code, whole);
        row.SetData(
            cell.period, TaxCode::Rate, Fixed::muldiv(part, TaxRate::Whole, row.GetData(cell.period, cell.code)));
    }

    SubColumn budget(const QString &name, int code) const
    {
        SubColumn column{.caption = name + (m_byRates ? u"ставка"_s : u"доля в %"_s),
            .code = code,
            .kind = Kind::Percent,
            .longest = u"Региональный,"_s};
        if (m_byRates) {
            column.code = [code](const TVyrItem &row) { return hasOneRate(row) ? code : Cell::Name; };
            column.values = RealValues{partOfRate, setPartOfRate};
        }
        return column;
    }

    ViewButton mode(bool byRates, const QString &text, const QString &hint) const
    {
        const auto choose = [byRates](TPrimaryGridForm &form) {
            static_cast<TAssessmentTaxForm &>(form).m_byRates = byRates;
            form.describeAnew();
        };
        return {.text = text, .hint = hint, .run = choose, .pressed = byRates == m_byRates};
    }

    bool m_byRates = false;
};

} // namespace

void registerBudgetSplitForm() { RegisterViewClass<TAssessmentTaxForm>(View::TaxesByBudget); }
