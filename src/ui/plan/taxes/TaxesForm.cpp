#include "NewTaxDialog.h"
#include "TaxViews.h"

#include "model/economy/RowSeries.h"
#include "model/economy/TaxRate.h"
#include "model/names/CostRows.h"
#include "model/names/Groups.h"
#include "model/plan/assets/AssetCodes.h"
#include "model/plan/taxes/LandTaxItems.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/plan/taxes/TaxFamily.h"
#include "model/plan/taxes/VatRates.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/economy/RowCommands.h"

using namespace Qt::StringLiterals;

namespace {

// Rates, bases and sums of all taxes of a plan, and the taxes that the user adds.
class TTaxesForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

protected:
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t{.family = Family::Taxes, .nameCaption = u"Налоги и начисления"_s};
        for (RowKey key :
            {TaxRow::Vat, TaxRow::InCosts, TaxRow::InOtherExpenses, TaxRow::FromProfit, TaxRow::IncomeTax}) {
            TVyrItem &block = requireRow(c.project, key);
            if (key != TaxRow::InOtherExpenses || block.HasChildren())
                t.rows.push_back({.from = &block, .take = Take::Tree, .opens = showsParts});
        }
        t.columns = {
            withRatesInPercent({.caption = u"Ставка налога"_s, .code = TaxCode::Rate, .longest = u"000 000,00"_s}),
            {.caption = u"Налоговая база"_s, .code = TaxCode::Base, .later = takesCadastralValue},
            {u"Сумма налога"_s, TaxCode::Sum}};
        for (SubColumn &column : t.columns)
            column.kind = [kind = column.kind](const TVyrItem &row, const Cell &cell) {
                return isFilled(row, cell) ? kind(row, cell) : Kind::None;
            };
        t.features = Feature::Outline | Feature::Charts;
        t.factors = Factors{.sum = 2, .other = 0, .entersSum = never};
        t.chart.takesOneKind = true;
        t.look = taxLook;
        t.entry.explain(whyLocked);
        t.entry.explain(whyInOtherWindow);
        t.entry.addsUpNewRows = [](const TVyrItem &row) {
            return is(row, TaxRow::InCosts) || is(row, TaxRow::InOtherExpenses) || is(row, TaxRow::FromProfit);
        };
        t.dragging = dragging(static_cast<TTaxFamily &>(*c.project.family(Family::Taxes)));
        t.chart.complete = completeChart;
        t.buttons = furtherWindows(c.project);
        t.menu = taxCommands() << gap() << copiesRow() << clearsRow() << copiesPeriod() << clearsPeriod(isOfPeriod);
        return t;
    }

private:
    static bool is(const TVyrItem &row, RowKey key) { return row.id() == key.id(); }

    static bool showsParts(const TVyrItem &row, const Cell &) { return !is(row, TaxRow::Contributions); }

    // Products and materials have rates of their own, and the bases of the taxes on profit have their own windows.
    static bool isCrossedOut(const TVyrItem &row, const Cell &cell)
    {
        if (cell.code == TaxCode::Sum)
            return is(row, TaxRow::VatOnSales) && row.variant()->GetEntType() == Activity::Trade;
        if (cell.code == TaxCode::Rate)
            return !takesVatRate(row);
        return cell.code == TaxCode::Base
            && (is(row, TaxRow::VatOnSales) || is(row, TaxRow::VatOnResources) || is(row, TaxRow::ProfitTax)
                || is(row, TaxRow::FarmTax));
    }

    static bool isFilled(const TVyrItem &row, const Cell &cell)
    {
        return (!is(row, TaxRow::Vat) || cell.code == TaxCode::Sum) && !isCrossedOut(row, cell);
    }

    // That of a plot holds until another one is entered.
    static SubColumn::Later takesCadastralValue(const TVyrItem &row, const Cell &)
    {
        using enum SubColumn::Later;
        return dynamic_cast<const TOneLandTaxItem *>(&row) ? Take : Stay;
    }

    static bool plotsHaveOtherRates(const TVyrItem &row, const Cell &cell)
    {
        return is(row, TaxRow::LandTax) && cell.code == TaxCode::Rate
            && std::ranges::any_of(row.branches(), [&](const TVyrItem *plot) {
                   return plot->GetData(cell.period, TaxCode::Sum) != Fixed()
                       && plot->GetData(cell.period, TaxCode::Rate) != row.GetData(cell.period, TaxCode::Rate);
               });
    }

    static RowLook taxLook(const TVyrItem &row, const Cell &cell)
    {
        RowLook look = ecoLook(row, cell);
        if (is(row, TaxRow::IncomeTax) && cell.code == Cell::Name)
            look.ink = CellLook::Ink::Heading, look.bold = true;
        if (isCrossedOut(row, cell) || plotsHaveOtherRates(row, cell))
            look.text = u"X"_s;
        return look;
    }

    // A rate of VAT is entered in the first period and holds for the whole plan.
    static bool isOfPeriod(const TVyrItem &row, const Cell &cell)
    {
        return !row.HasEcoFlag(EcoFlag::Vat) || cell.code != TaxCode::Rate;
    }

    static QString whyLocked(const TVyrItem &row, const Cell &cell)
    {
        if (!row.HasEcoFlag(EcoFlag::Vat) || cell.code != TaxCode::Rate)
            return {};
        if (!takesVatRate(row))
            return u"Заполняется в статье \"%1\""_s.arg(requireRow(row, TaxRow::VatOnSales).GetName());
        return u"Для статей НДС возможно занесение ставки налога только в первый планируемый период."_s;
    }

    // The funds have rates of their own. The first value of a plot is one of its characteristics; later ones are typed
    // here.
    static QString whyInOtherWindow(const TVyrItem &row, const Cell &cell)
    {
        if (is(row, TaxRow::Contributions) && hasFundContributions(row.variant()->periods().GetDate(cell.period)))
            return enteredInWindow(View::Contributions);
        const bool isPlotValue = cell.code == TaxCode::Base && dynamic_cast<const TOneLandTaxItem *>(&row);
        return isPlotValue && !isTypedBefore(row, cell) ? inCharacteristicsOfPlot(row) : QString();
    }

    static bool isTypedBefore(const TVyrItem &row, const Cell &cell)
    {
        for (int period = 1; period < cell.period; ++period) {
            if (row.CanStoreValue(period, cell.code))
                return true;
        }
        return false;
    }

    static QString inCharacteristicsOfPlot(const TVyrItem &tax)
    {
        const bool isPlanned = tax.GetGroupNo() == AssetOrigin::Planned;
        return enteredInWindow(isPlanned ? View::Investments : View::OpeningAssets) + u". Характеристики: Ctrl+E"_s;
    }

    static Dragging dragging(TTaxFamily &taxes)
    {
        return {.reorder = [&taxes](TVyrItem &tax, TVyrItem &target) { taxes.moveCostTax(tax, target); },
            .reordered = [&taxes](const TVyrItem &tax) { return taxes.isCostTax(tax); }};
    }

    static void completeChart(TGraphicReflexList &chart)
    {
        if (chart.series.front().kind == Kind::Percent)
            chart.axisCaption = u"Проценты"_s;
        chart.money = isMoney(chart.series.front().kind);
        for (TGraphicReflector &series : chart.series) {
            if (series.kind != Kind::Percent)
                continue;
            series.OnGetData = [&series](int period) {
                return RowSeries(series.row(), TaxCode::Rate)[period] / TaxRate::OnePercent;
            };
        }
    }

    static QList<ViewButton> furtherWindows(const TProject &plan)
    {
        ViewButton contributions = opens(View::Contributions, u"Взносы"_s, u"Расчет страховых взносов"_s);
        contributions.enabled = [](const TPrimaryGridForm &form) {
            return hasFundContributions(form.GetProject().periods().GetMaxDate());
        };
        QList<ViewButton> buttons = {
            opens(View::Rates, u"Доп."_s, u"Дополнительные данные (ставки рефинансирования и др.)"_s),
            opens(View::TaxesByBudget, u"Бюджеты"_s, u"Распределение налогов по бюджетам"_s), contributions};
        if (std::ranges::any_of(livingRowsBelow(plan, CostRow::MineralTax), &TVyrItem::LiveChildCount))
            buttons << opens(View::OilSections, u"Нефть"_s, u"Коэффициенты выработанности участков добычи нефти"_s);
        if (plan.GetOptionE())
            buttons << opens(View::FarmTaxBase, u"ЕСХН"_s, u"Формирование налоговой базы для расчета ЕСХН"_s);
        return buttons;
    }

    static bool takesNeighbour(const TVyrItem &row)
    {
        return !row.HasEcoFlag(EcoFlag::Vat) && row.GetGroupNo() > RowGroup::Revenue;
    }

    static RowsBeforeNew rowsBeforeNewTax(const TPrimaryGridForm &form)
    {
        return form.rowsBeforeNew([](const TVyrItem &row) { return !row.IsStandard() && takesNeighbour(row); });
    }

    static QList<ViewButton> taxCommands()
    {
        const auto takesRow = [](const TPrimaryGridForm &form) {
            return isWritable(form) && takesNeighbour(*rowsBeforeNewTax(form).first);
        };
        const auto canGo = [](const TVyrItem &row) { // a mineral tax goes with its product
            return row.CanDelete() && row.GetGroupNo() != RowGroup::Revenue
                && (!row.IsStandard() || is(row, OldTaxRow::InCosts));
        };
        return {
            command(u"Добавление налога ..."_s, &TTaxesForm::InsertNewItem, takesRow, Qt::CTRL | Qt::Key_Insert),
            {.text = u"Удаление налога ..."_s,
                .run = DeleteCurrentItem,
                .enabled = changesRowThat(canGo),
                .keys = Qt::CTRL | Qt::Key_Delete},
        };
    }

    void InsertNewItem()
    {
        const auto [current, other] = rowsBeforeNewTax(*this);
        TNewTaxDialog dialog(*current, takesNeighbour(*other) ? *other : *current, this);
        if (!dialog.run())
            return;
        TVyrItem *tax = nullptr;
        GetProject().command([&] {
            tax = &dialog.addTax();
            const TVyrItem &before = tax->parent() == current->parent() ? *current : *other;
            if (tax->parent() == before.parent())
                placeAt(*tax, before, 1);
        });
        if (tax->GetFamily()->GetFamilyNo() != Family::Taxes)
            requireRow(GetProject(), TaxRow::InCosts).SetMark(ViewKind(), true);
        showNewRow(*this, *tax);
    }
};

} // namespace

void registerTaxesForm() { RegisterViewClass<TTaxesForm>(View::Taxes); }
