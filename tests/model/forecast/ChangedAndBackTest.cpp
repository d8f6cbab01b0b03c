#include "PlanValues.h"
#include "RandomPlan.h"
#include "Seeds.h"
#include "tests/model/fact/RandomUser.h"
#include "tests/model/variant/FilledFacts.h"

#include "model/economy/expenses/ExpensesItem.h"
#include "model/economy/resources/MaterialCodes.h"
#include "model/leasing/LeasingFamily.h"
#include "model/loans/LoansFamily.h"
#include "model/partners/PartnerItem.h"
#include "model/partners/TermsCodes.h"
#include "model/plan/assets/FundsFamily.h"
#include "model/plan/assets/InvestItems.h"
#include "model/plan/assets/NewFundsItem.h"
#include "model/session/LostEntries.h"

// A change of a variant's characteristics and the change back leave all values as they were, in all periods that
// existed throughout. TARVIK_SEEDS=600 tries that many variants, TARVIK_FIRST_SEED=17 from there.

using namespace Qt::StringLiterals;

namespace {

using Wishes = ProjectCreateStruct;

Owned<TProject> changed(const TProject &variant, const Wishes &wishes)
{
    return createVariant({.templateName = QStringLiteral(TEMPLATES "/") + templateFor(wishes), .changed = &variant},
        wishes, &statementHost());
}

Wishes characteristicsOf(TProject &variant)
{
    Wishes wishes;
    variant.AskParam(wishes);
    return wishes;
}

void toggle(Wishes &wishes, char option)
{
    wishes.FlagLetters = textOf(lettersOf(wishes.FlagLetters).flip(std::uint8_t(option)));
}

void moveStart(Wishes &wishes, int periods)
{
    wishes.FromTime = std::min(wishes.FromTime.addMonths(periods * monthsPerPeriod(wishes.TimeType)), wishes.ToTime);
}

void moveEnd(Wishes &wishes, int periods, int least)
{
    const int months = monthsPerPeriod(wishes.TimeType);
    wishes.ToTime =
        std::max(wishes.ToTime.addMonths(periods * months), wishes.FromTime.addMonths((least - 1) * months));
}

// As many periods, which begin so many after the end of the present ones; a negative gap leads before their start.
void moveAway(Wishes &wishes, int gap)
{
    const int months = monthsPerPeriod(wishes.TimeType),
              length = monthsBetween(wishes.FromTime, wishes.ToTime) + months;
    const int distance = gap < 0 ? (gap + 1) * months - length : gap * months + length;
    wishes.FromTime = wishes.FromTime.addMonths(distance);
    wishes.ToTime = wishes.ToTime.addMonths(distance);
}

// What the wizard allows.
struct Change {
    const char *name;
    void (*make)(Wishes &);
};
void changeBeginning(Wishes &wishes)
{
    toggle(wishes, Option::HasWorkStart);
    wishes.BeginningWorkDate = wishes.FromTime.addMonths(-1);
}

constexpr Change ofFacts[] = {
    {"another beginning of work", changeBeginning},
    {"an earlier start", [](Wishes &wishes) { moveStart(wishes, -1); }},
    {"a much earlier start", [](Wishes &wishes) { moveStart(wishes, -5); }},
    {"a later start", [](Wishes &wishes) { moveStart(wishes, 1); }},
    {"a later end", [](Wishes &wishes) { moveEnd(wishes, 2, 1); }},
    {"an earlier end", [](Wishes &wishes) { moveEnd(wishes, -1, 1); }},
    {"the periods that follow", [](Wishes &wishes) { moveAway(wishes, 0); }},
    {"later periods", [](Wishes &wishes) { moveAway(wishes, 2); }},
    {"the periods before", [](Wishes &wishes) { moveAway(wishes, -1); }},
    {"earlier periods", [](Wishes &wishes) { moveAway(wishes, -3); }},
    {"another unit of money",
        [](Wishes &wishes) {
            wishes.ScaleID = 6;
            wishes.ScaleValue = 1e6;
        }},
};
constexpr Change ofFarms[] = {
    {"the farm tax", [](Wishes &wishes) { toggle(wishes, Option::AgriculturalTax); }},
    {"the farm tax from the start", [](Wishes &wishes) { toggle(wishes, Option::AutomaticWriteOff); }},
    {"both",
        [](Wishes &wishes) {
            toggle(wishes, Option::AgriculturalTax);
            toggle(wishes, Option::AutomaticWriteOff);
        }},
};
constexpr Change ofPlans[] = {
    {"another beginning of work", changeBeginning},
    {"a later end", [](Wishes &wishes) { moveEnd(wishes, 2, 1); }},
    {"an earlier end", [](Wishes &wishes) { moveEnd(wishes, -1, 1); }},
    {"a much earlier end", [](Wishes &wishes) { moveEnd(wishes, -5, 1); }},
    {"another unit of money",
        [](Wishes &wishes) {
            wishes.ScaleID = 6;
            wishes.ScaleValue = 1e6;
        }},
    {"a liquidation", [](Wishes &wishes) { toggle(wishes, Option::Liquidation); }},
};

// No variant opens with one.
bool hasShortage(const TProject &variant, QDate end)
{
    const int period = variant.periods().IndexOf(end).value_or(0);
    const auto isStock = [](const ValueColumn &column) {
        return column.firstPeriod == 0 && (column.role == Role::Quantity || column.role == Role::Sum);
    };
    const auto isShort = [&](const TVyrItem *row) {
        const auto columns = row->rowClass().columns;
        return std::ranges::any_of(columns, isStock) && std::ranges::any_of(columns, [&](const ValueColumn &column) {
            return column.firstPeriod == 0 && !column.real && row->value(period, column.column) < Fixed();
        });
    };
    return period > 0 && std::ranges::any_of(variant.families(), [&](const TFamily *family) {
        return std::ranges::any_of(family->rows(), isShort);
    });
}

// What a plan pays or holds before it first sells or buys, it values by that first sale or purchase, at its VAT rate
// and its price. A plan that ends earlier doesn't know them.
bool isValuedByLaterPeriods(const TProject &plan, QDate end)
{
    const int last = plan.periods().IndexOf(end).value_or(0);
    const auto startsLater = [last](const TVyrItem &row, int code) {
        int first = 1;
        while (first <= row.lastPeriod() && row.GetData(first, code) == Fixed())
            ++first;
        return first > last && first <= row.lastPeriod();
    };
    const auto haveSeveralRates = [](const std::vector<TCustomerItem *> &traded) {
        return std::ranges::adjacent_find(traded, std::ranges::not_equal_to(), &TCustomerItem::OwnersVATRate)
            != traded.end();
    };
    const auto isValuedLater = [&](const TVyrItem *row) {
        const auto *partner = dynamic_cast<const TPartnerItem *>(row);
        const auto *resource = dynamic_cast<const TExpensesItem *>(row);
        return partner
            ? haveSeveralRates(partner->tradedRows()) && startsLater(*partner, TermsCode::VatBase)
            : resource && partnerLinksOf(*row, RowGroup::Suppliers) && startsLater(*resource, Material::BoughtPrice);
    };
    return !plan.GetIsFact() && std::ranges::any_of(plan.families(), [&](const TFamily *family) {
        return std::ranges::any_of(family->rows(), isValuedLater);
    });
}

// Agreements that end before a changed plan begins, or begin after its end, are gone.
testing::AssertionResult keepsOrderOf(const TProject &variant, const TProject &other)
{
    const auto namesOf = [](const TFamily &family, const TFamily &shared) {
        QStringList names;
        for (const TVyrItem *row : family.displayOrder()) {
            if (shared.FindItem(row->id()))
                names << row->GetName();
        }
        return names;
    };
    for (const TFamily *family : variant.families()) {
        if (family->GetFamilyNo() == Family::Partners || family->GetFamilyNo() == Family::OpeningDebts)
            continue; // these list counterparties, which no window shows in this order
        const TFamily &same = *other.family(family->GetFamilyNo());
        const QStringList here = namesOf(*family, same), there = namesOf(same, *family);
        const auto [a, b] = std::ranges::mismatch(here, there);
        if (a != here.end())
            return testing::AssertionFailure()
                << "family " << family->GetFamilyNo() << " lists " << qPrintable(*a) << " before " << qPrintable(*b);
    }
    return testing::AssertionSuccess();
}

std::vector<int> periodsLostWith(const Wishes &others, TProject &variant)
{
    return periodsLostWith(others, variant, QStringLiteral(TEMPLATES "/") + templateFor(others));
}

struct Cell {
    TVyrItem *row;
    int code;

    bool operator==(const Cell &) const = default;
};
std::ostream &operator<<(std::ostream &out, const Cell &cell)
{
    return out << cell.row->GetFamily()->GetFamilyNo() << ' ' << cell.row->GetName().toStdString() << ", code "
               << cell.code;
}

void listCells(TVyrItem &row, int period, std::vector<Cell> &cells)
{
    if (row.IsDeleted())
        return;
    for (const ValueColumn &column : row.rowClass().columns) {
        if (row.CanStoreValue(period, column.code))
            cells.push_back({&row, column.code});
    }
    for (const auto &owned : row.children())
        listCells(static_cast<TVyrItem &>(*owned), period, cells);
}

std::vector<Cell> openCells(const TProject &variant, int period)
{
    std::vector<Cell> cells;
    for (const TFamily *family : variant.families()) {
        for (TVyrItem *row : family->rows())
            listCells(*row, period, cells);
    }
    return cells;
}

// Types another value into one of the cells. Nothing: none of them takes one.
std::optional<Cell> typeInto(std::vector<Cell> cells, TProject &variant, int period, std::mt19937 &random)
{
    std::ranges::shuffle(cells, random);
    for (const Cell &cell : cells) {
        const Fixed typed = cell.row->GetData(period, cell.code) + Fixed::whole(3);
        variant.command([&] { cell.row->SetData(period, cell.code, typed); });
        // Some rows that the program works out take a number, though no window lets the user type one.
        const bool isOpen = !cell.row->HasEcoFlag(EcoFlag::Computed)
            || cell.row->isTyped(period, cell.row->columnOf(cell.code)->column);
        if (isOpen && cell.row->GetData(period, cell.code) == typed) // else it was refused, or follows from others
            return cell;
    }
    return std::nullopt;
}

Cell typeSomething(TProject &variant, int period, std::mt19937 &random)
{
    return typeInto(openCells(variant, period), variant, period, random).value();
}

// The same with how much a product uses of a resource. Services and others may have no norms.
bool typeNorm(TProject &variant, int period)
{
    for (const TVyrItem *row : variant.GainTotalItem()->GetFamily()->rows()) {
        const auto *product = dynamic_cast<const NormTarget *>(row);
        for (Norm *norm : product ? product->norms() : std::span<Norm *const>()) {
            const double before = norm->norm[period];
            variant.command([&] { norm->SetValue(period, NormValue::Entered, before + 1); });
            if (norm->norm[period] != before)
                return true;
        }
    }
    return false;
}

// In periods that were added, first at the end, then of facts also before the start.
void expectWarningOfWhatIsTyped(TProject &variant, std::mt19937 &random)
{
    const Wishes before = characteristicsOf(variant);
    Wishes wishes = before;
    moveEnd(wishes, 2, 1);
    const int last = variant.periods().lastIndex() + 2;
    const auto warnsOf = [&](TProject &other, int period) {
        const std::vector<int> lost = periodsLostWith(before, other);
        return std::ranges::count(lost, period) > 0;
    };
    Owned<TProject> other = changed(variant, wishes);
    const Cell typed = typeSomething(*other, last, random);
    EXPECT_TRUE(warnsOf(*other, last)) << typed;
    other = changed(variant, wishes);
    EXPECT_TRUE(!variant.makesProducts() || !typeNorm(*other, last) || warnsOf(*other, last));
    if (!variant.GetIsFact())
        return;
    moveStart(wishes, -2);
    other = changed(variant, wishes);
    const Cell early = typeSomething(*other, 1, random);
    EXPECT_TRUE(warnsOf(*other, 1)) << early;
}

// What is typed for the opening of facts alone is there again after a later start, or the program warns of it.
void expectOpeningIsKeptOrWarnedOf(const TProject &facts, std::mt19937 &random)
{
    Wishes later = characteristicsOf(const_cast<TProject &>(facts)), wishes = later;
    moveStart(wishes, -2);
    const Owned<TProject> other = changed(facts, wishes);
    const Cell typed = typeSomething(*other, 0, random);
    if (!periodsLostWith(later, *other).empty())
        return;
    const Owned<TProject> back = changed(*changed(*other, later), wishes);
    const TVyrItem *const row = back->family(typed.row->GetFamily()->GetFamilyNo())->FindItem(typed.row->id());
    ASSERT_TRUE(row) << typed;
    EXPECT_EQ(row->GetData(0, typed.code), typed.row->GetData(0, typed.code)) << typed;
}

// Entries in the rows that only one tax regime of a farm has, while the farm has the other one.
void expectWarningOfWhatIsHidden(TProject &farm, std::mt19937 &random)
{
    const Wishes before = characteristicsOf(farm);
    Wishes longer = before;
    moveEnd(longer, 2, 1);
    const int last = farm.periods().lastIndex() + 2;
    const Owned<TProject> other = changed(farm, longer);
    toggle(longer, Option::AgriculturalTax);
    const Owned<TProject> hiding = changed(*other, longer);
    Wishes shorter = before;
    toggle(shorter, Option::AgriculturalTax);
    EXPECT_EQ(periodsLostWith(shorter, *changed(*changed(farm, shorter), longer)), std::vector<int>());

    std::vector<Cell> cells = openCells(*other, last);
    std::erase_if(cells, [&](const Cell &cell) {
        const TFamily &same = *hiding->family(cell.row->GetFamily()->GetFamilyNo());
        return same.FindItem(cell.row->id()) || !same.findKept(cell.row->id());
    });
    const std::optional<Cell> typed = typeInto(cells, *other, last, random);
    ASSERT_TRUE(typed);
    const std::vector<int> lost = periodsLostWith(shorter, *changed(*other, longer));
    EXPECT_TRUE(std::ranges::count(lost, last) > 0) << *typed;
}

Owned<TProject> withLaterEnd(TProject &variant)
{
    Wishes wishes = characteristicsOf(variant);
    moveEnd(wishes, 1, 1);
    return changed(variant, wishes);
}

// A norm of depreciation that is typed holds for all later periods, also for those that the plan gets afterwards.
void expectRatesToGoOn(TProject &plan, std::mt19937 &random)
{
    std::vector<const TVyrItem *> assets;
    for (const TVyrItem *row : plan.family(Family::FixedAssets)->rows()) {
        if (dynamic_cast<const TFundsItem *>(row) && row->CanStoreValue(1, AssetCode::Rate))
            assets.push_back(row);
    }
    if (assets.empty())
        return;
    const ItemId asset = assets[random() % assets.size()]->id();
    const int from = 1 + int(random() % std::uint32_t(plan.periods().lastIndex()));
    const Fixed rate = Fixed::whole(1 + int(random() % 9));
    const auto typeRate = [&](TProject &variant) {
        TVyrItem &row = *variant.family(Family::FixedAssets)->FindItem(asset);
        variant.command([&] {
            for (int period : PeriodRange{from, row.lastPeriod()})
                row.SetData(period, AssetCode::Rate, rate);
        });
    };
    const Owned<TProject> typedBefore = changed(plan, characteristicsOf(plan)), typedAfter = withLaterEnd(plan);
    typeRate(*typedBefore);
    typeRate(*typedAfter);
    EXPECT_TRUE(PlanValues(*withLaterEnd(*typedBefore)).areThoseOf(*typedAfter));
}

// So does what a product uses of a resource for one unit, unless it follows from what stays in progress.
void expectUseToGoOn(TProject &plan)
{
    const int last = plan.periods().lastIndex();
    const Owned<TProject> longer = withLaterEnd(plan);
    for (TVyrItem *row : longer->family(longer->GetMainFamilyNo())->rows()) {
        auto *resource = dynamic_cast<TExpensesItem *>(row);
        if (!resource || !resource->MasterList() || resource->MasterList()->entry() != Entry::Unit
            || resource->HasEcoFlag(EcoFlag::EntersWorkInProgress))
            continue;
        for (const auto &norm : *resource->MasterList())
            EXPECT_EQ(norm->norm[last + 1], norm->norm[last]) << row->GetName().toStdString();
    }
}

// A lease of which the norm was typed in some period has the automatic one in the others, also by another term.
void expectNormsToComeAgain(TProject &plan, std::mt19937 &random)
{
    const Wishes before = characteristicsOf(plan);
    Wishes longer = before;
    moveEnd(longer, 2, 1);
    const Owned<TProject> other = changed(plan, longer);
    const TDateManager &periods = other->periods();
    const int typed = 1 + int(random() % std::uint32_t(plan.periods().lastIndex())), last = periods.lastIndex();
    LeasingItemCreateStruct terms{.name = u"Лизинг"_s,
        .term = {periods.GetDate(typed), periods.GetDate(random() % 2 == 0 ? last : typed)},
        .charges = {.cost = Fixed::whole(130000)}};
    TLeasingItem *lease = nullptr;
    other->command([&] { lease = &familyOf<TLeasingFamily>(*other, Family::Leasing).addAgreement(terms); });
    other->command([&] { lease->GetAgreementRow(LeasingKind::Norm).SetData(typed, 0, Fixed::whole(5)); });
    terms = lease->terms();
    terms.term.end = periods.GetDate(last);
    other->command([&] { lease->setTerms(terms); });
    EXPECT_EQ(periodsLostWith(before, *other), std::vector<int>());
    EXPECT_TRUE(PlanValues(*other).areThoseOf(*changed(*changed(*other, before), longer)));
}

// What is agreed and planned for the time after a shorter plan holds again in the longer one.
void expectSameDates(const TProject &plan, const TProject &back)
{
    const auto find = [&]<class Row>(const Row &row) {
        return dynamic_cast<const Row *>(back.family(row.GetFamily()->GetFamilyNo())->FindItem(row.id()));
    };
    const auto datesOf = [](const TLoanItem &loan) { return std::pair(loan.terms().term, loan.terms().interestStart); };
    for (const TLoanItem *loan : familyOf<TLoansFamily>(plan, Family::Loans).loans()) {
        const TLoanItem *const same = find(*loan); // nothing: it began too late for the shorter plan
        EXPECT_TRUE(!same || datesOf(*loan) == datesOf(*same)) << loan->GetName().toStdString();
    }
    for (const TLeasingItem *lease : familyOf<TLeasingFamily>(plan, Family::Leasing).agreements()) {
        const TLeasingItem *const same = find(*lease);
        EXPECT_TRUE(!same || lease->terms() == same->terms()) << lease->GetName().toStdString();
    }
    for (const TVyrItem *row : plan.family(Family::Investments)->rows()) {
        if (const auto *investment = dynamic_cast<const TCustomInvestItem *>(row)) {
            ASSERT_TRUE(find(*investment));
            EXPECT_EQ(investment->enteredCommissionPeriod(), find(*investment)->enteredCommissionPeriod());
            EXPECT_EQ(investment->landPeriod(), find(*investment)->landPeriod());
        }
    }
}

// The tick "charged to sales" of a group of costs holds for all rows below it, so a row that had it alone loses it.
void expectTicksToLeaveNoTrace(TProject &plan)
{
    const auto isOwnMark = [](const TVyrItem *cost) {
        return cost->id() != CostRow::Delivery.id() && cost->HasEcoFlag(EcoFlag::Delivery);
    };
    for (TVyrItem *group : plan.family(plan.GetMainFamilyNo())->rows()) {
        if (group->GetGroupNo() != RowGroup::Overheads || group->branches().empty()
            || group->HasAnyEcoFlag({EcoFlag::Section, EcoFlag::Staff, EcoFlag::Delivery})
            || std::ranges::any_of(group->branches(), isOwnMark))
            continue;
        const PlanValues before(plan);
        for (bool isTicked : {true, false})
            plan.command([&] { group->SetEcoFlags({EcoFlag::Delivery}, isTicked); });
        EXPECT_TRUE(before.areThoseOf(plan)) << group->GetName().toStdString();
    }
}

void expectSameAfterChangeAndBack(TProject &variant, const Change &change)
{
    const Wishes before = characteristicsOf(variant);
    Wishes wishes = before;
    change.make(wishes);
    const Owned<TProject> other = changed(variant, wishes);
    if (isValuedByLaterPeriods(variant, other->periods().GetDate(other->periods().lastIndex())))
        return;
    if (wishes.ToTime < before.ToTime && wishes.FromTime == before.FromTime) { // what lies ahead doesn't count yet
        EXPECT_TRUE(PlanValues(variant).areValuesOf(PlanValues(*other)));
    }
    EXPECT_EQ(periodsLostWith(before, *other), std::vector<int>()); // nothing is entered in the added ones
    if (hasShortage(variant, other->periods().GetDate(0)))
        return;
    const Owned<TProject> back = changed(*savedAndOpened(*other), before);
    EXPECT_TRUE(PlanValues(variant).areThoseOf(*back, other->periods()));
    if (!variant.GetIsFact())
        expectSameDates(variant, *back);
    EXPECT_TRUE(keepsOrderOf(*back, variant));
}

// Of some periods there is no cash-flow report, though one with the year's opening balance may have been begun.
void leaveReportsOut(TProject &facts, std::mt19937 &random)
{
    auto *report = dynamic_cast<TFactInputFlowFamily *>(facts.family(Family::CashFlow));
    if (!report)
        return;
    facts.command([&] {
        for (int period : PeriodRange{report->GetFirstEvaluatedPeriod(), facts.periods().lastIndex()}) {
            const bool keepsOpening = random() % 2 == 0, isLeftOut = random() % 3 == 0;
            for (TVyrItem *row : isLeftOut ? report->rows() : std::vector<TVyrItem *>()) {
                if (dynamic_cast<TDataFactFlowItem *>(row) && !(keepsOpening && row->GetIdentNo() == FlowLine::Opening))
                    row->storeZeros({period, period}, FlowCode::Reported);
            }
        }
    });
}

} // namespace

TEST(ChangedAndBack, FactsKeepTheirValues)
{
    constexpr double Wealth = 1e9;
    for (std::uint32_t seed : seeds(12)) {
        constexpr PeriodKind kinds[] = {PeriodKind::Quarter, PeriodKind::Month, PeriodKind::Year};
        std::mt19937 random(seed);
        const PeriodKind kind = kinds[random() % std::size(kinds)];
        const int months = monthsPerPeriod(kind), periodsOfYear = 12 / months;
        const QDate start = QDate(2011 + int(random() % 4), 1, 1).addMonths(months * int(random() % periodsOfYear));
        const int activity = FactActivities[seed % std::size(FactActivities)];
        RandomUser user(activity, seed, kind, start, 1 + int(random() % 4));
        TProject &facts = *user.books.project;
        for (int step = 0; step < 60 && activity != Wishes::SimplifiedTaxation; ++step)
            user.step();
        for (bool areCalculated : {true, false}) { // what was worked out stays behind where stocks are typed
            if (seed % 2 == 0 && activity != Wishes::SimplifiedTaxation)
                user.books.calculateStocks(areCalculated);
        }
        facts.command([&] {
            if (auto *report = dynamic_cast<TFactInputFlowFamily *>(facts.family(Family::CashFlow)))
                report->SetCumulative(random() % 3 > 0);
            for (const TFamily *family : facts.families()) {
                for (TVyrItem *row : family->rows()) {
                    if (random() % 3 > 0)
                        fillWithNumbers(*row, random);
                }
            }
        });
        leaveReportsOut(facts, random);
        for (const Change &change : ofFacts) {
            SCOPED_TRACE("seed " + std::to_string(seed) + ", " + change.name);
            expectSameAfterChangeAndBack(facts, change);
        }
        SCOPED_TRACE("seed " + std::to_string(seed));
        expectWarningOfWhatIsTyped(facts, random);
        expectOpeningIsKeptOrWarnedOf(facts, random);
        if (facts.makesProducts()) { // the balance sheet of the old end must now agree with the stocks
            for (RowKey stock : {StockLine::Materials, StockLine::FinishedGoods})
                user.books.enter(stock, {Wealth}, facts.periods().lastIndex());
        }
        EXPECT_TRUE(PlanValues(facts).areThoseOf(*withLaterEnd(facts))); // which misses nothing while it is empty
    }
}

TEST(ChangedAndBack, PlansKeepTheirValues)
{
    for (std::uint32_t seed : seeds(12)) {
        RandomPlan random(seed);
        const auto check = [&](std::span<const Change> changes) {
            for (const Change &change : changes) {
                SCOPED_TRACE("seed " + std::to_string(seed) + ", " + change.name);
                expectSameAfterChangeAndBack(*random, change);
            }
        };
        if (random->GetEntType() == Activity::Agriculture)
            check(ofFarms);
        random.planWriteOffs(); // which start anew with another tax
        check(ofPlans);
        SCOPED_TRACE("seed " + std::to_string(seed));
        std::mt19937 typing(seed);
        expectWarningOfWhatIsTyped(*random, typing);
        if (random->GetEntType() == Activity::Agriculture)
            expectWarningOfWhatIsHidden(*random, typing);
        if (random->makesProducts())
            expectTicksToLeaveNoTrace(*random);
        expectRatesToGoOn(*random, typing);
        expectUseToGoOn(*random);
        expectNormsToComeAgain(*random, typing);
        EXPECT_TRUE(PlanValues(*random).areValuesOf(PlanValues(*withLaterEnd(*random))));
    }
}
