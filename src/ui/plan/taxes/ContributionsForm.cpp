#include "TaxViews.h"

#include "model/economy/RowSeries.h"
#include "model/economy/TaxRate.h"
#include "model/economy/expenses/CostCode.h"
#include "model/names/CostRows.h"
#include "model/plan/taxes/TaxCodes.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/economy/IOEcoForm.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

// How the insurance contributions come about: above the wages and the base, below the funds' rates and sums.
class TfmInsurancePayments final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

    void FormCreate() override
    {
        if (isObsolete())
            throw EReflexCrtError(u"Страховые взносы рассчитываются начиная с 2010 года"_s);
        TIOEcoForm::FormCreate();
    }

protected:
    bool isObsolete() const override { return !hasFundContributions(GetProject().periods().GetMaxDate()); }

    TableSpec describe(const ViewContext &c) const override
    {
        const TDateManager &periods = c.project.periods();
        int first = 1;
        while (first < periods.lastIndex() && !hasFundContributions(periods.GetDate(first)))
            ++first;

        TableSpec t{.family = Family::Taxes};
        t.term = PeriodRange{first, periods.lastIndex()};
        t.columns = {{u"База для начисления страховых взносов"_s}, withRatesInPercent({u"Фонд оплаты труда"_s}),
            {u"Суммарные выплаты на 1-го работника"_s}};
        t.columns[0].kind = t.columns[2].kind = Kind::Money;
        addWages(t, c.project);
        addBase(t, c.project);
        addFunds(t, c.project);
        t.look = contributionLook;
        t.menu = dataCommands();
        t.exported.widths = {62};
        return t;
    }

private:
    // The line between the two halves has captions in place of values. No row answers these codes.
    enum Heading : int { RateHeading = 9001, SumHeading = 9002 };

    static void addStaffGroups(const TVyrItem &total, std::vector<TVyrItem *> &groups)
    {
        for (TVyrItem *row : total.rowsBelow()) {
            if (row->branches().empty())
                groups.push_back(row);
            else if (!row->IsDeleted())
                addStaffGroups(*row, groups);
        }
    }

    static void addWages(TableSpec &t, const TProject &plan)
    {
        TVyrItem *const wages = plan.findRow(CostRow::Wages);
        if (!wages)
            return;
        const auto staffGroups = [](const TVyrItem &total) {
            std::vector<TVyrItem *> groups;
            addStaffGroups(total, groups);
            return groups;
        };
        t.rows.push_back({.from = wages,
            .take = Take::Row,
            .caption = u"Оплата труда, всего"_s,
            .codes = {Cell::Name, TaxCode::Sum, CostCode::PayInYear},
            .editable = never});
        t.rows.push_back({.from = wages,
            .codes = {CostCode::WagesWithinCeiling, TaxCode::Sum, CostCode::PayInYear},
            .editable = never,
            .below = staffGroups,
            .level = 1});
    }

    static void addBase(TableSpec &t, const TProject &plan)
    {
        const auto line = [&](RowKey key, int level) {
            return RowRule{.from = &requireRow(plan, key),
                .take = Take::Row,
                .codes = {TaxCode::Sum, Cell::Name, Cell::Name},
                .level = level};
        };
        t.rows.insert(t.rows.end(),
            {line(TaxRow::WagesWithinCeiling, 0), line(TaxRow::BaseCorrection, 0), line(TaxRow::PayOutsideWages, 1),
                line(TaxRow::ExemptPay, 1), line(TaxRow::ContributionBase, 0)});
    }

    static void addFunds(TableSpec &t, const TProject &plan)
    {
        TVyrItem *const all = &requireRow(plan, TaxRow::Contributions);
        const std::vector<RowInt> codes = {Cell::Name, TaxCode::Rate, TaxCode::Sum};
        t.rows.push_back({.from = all,
            .take = Take::Row,
            .caption = u" "_s,
            .codes = {Cell::Name, RateHeading, SumHeading},
            .editable = never});
        t.rows.push_back({.from = all, .take = Take::Row, .codes = codes});
        t.rows.push_back({.from = all, .codes = codes, .level = 1});
    }

    static RowLook contributionLook(const TVyrItem &row, const Cell &cell)
    {
        if (cell.code == RateHeading || cell.code == SumHeading)
            return {.text = cell.code == RateHeading ? u"Ставка"_s : u"Сумма взносов"_s};
        RowLook look = ecoLook(row, cell);
        constexpr ItemId totals[] = {CostRow::Wages, TaxRow::ContributionBase, TaxRow::Contributions};
        if (std::ranges::count(totals, row.id()) > 0)
            look.ink = CellLook::Ink::Heading, look.bold = true;
        const Fixed ceiling = RowSeries(row, RateRow::ContributionCeiling)[cell.period];
        if (cell.code == CostCode::PayInYear && row.GetData(cell.period, cell.code) > ceiling)
            look.ink = CellLook::Ink::Result;
        return look;
    }
};

} // namespace

void registerContributionsForm() { RegisterViewClass<TfmInsurancePayments>(View::Contributions); }
