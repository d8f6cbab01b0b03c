#include "PartnerViews.h"

#include "base/Shell.h"
#include "model/partners/PartnersFamily.h"
#include "model/partners/TermsLines.h"
#include "model/plan/taxes/PaymentFamily.h"
#include "model/plan/taxes/PaymentItems.h"
#include "model/session/ViewKinds.h"
#include "model/variant/Project.h"
#include "ui/dialogs/Losses.h"
#include "ui/economy/EcoTables.h"
#include "ui/economy/IOEcoForm.h"

using namespace Qt::StringLiterals;

// The window of payment terms: of sales, purchases and assets by counterparty, then of wages and of taxes.

namespace {

constexpr Fixed HundredPercent = Fixed::whole(100);

// What the columns of a page hold. The share in per cent and the amount come first on all pages.
struct TermsColumns {
    bool excise = false, vat = false;

    std::vector<RowInt> codes(int percentCode, int amountCode, int exciseCode, int vatCode) const
    {
        std::vector<RowInt> codes = {percentCode, amountCode};
        if (excise)
            codes.emplace_back(exciseCode);
        if (vat)
            codes.emplace_back(vatCode);
        return codes;
    }

    std::vector<RowInt> ofTerm(int term, bool hasPercent) const
    {
        return codes(hasPercent ? TermsCode::percent(term) : Cell::Name, TermsCode::amount(term),
            TermsCode::excise(term), term == Term::Whole ? TermsCode::computedVat(term) : TermsCode::vat(term));
    }
};

// Red: more is repaid than is owed.
RowLook termsLook(const TVyrItem &row, const Cell &cell)
{
    const bool isOpen = row.HasMark(View::PaymentTerms) || row.HasAnyEcoFlag({EcoFlag::Total, EcoFlag::Staff});
    RowLook look = plainOrHeading(row, isOpen);
    if (cell.code == Cell::Name)
        return look;
    const Fixed value = row.GetData(cell.period, cell.code);
    if (row.GetValueKind(cell.code) == Kind::Percent ? value > HundredPercent : value < Fixed())
        look.ink = CellLook::Ink::Fault;
    return look;
}

QString refusePercent(const TVyrItem &row, const Cell &cell, Fixed value)
{
    const bool isTooHigh = row.GetValueKind(cell.code) == Kind::Percent && value > HundredPercent;
    return isTooHigh ? u"Значение в процентах не может быть больше 100!"_s : QString();
}

// The terms of all rows are copied together, so what a period lacks takes nothing away from the next one: a repayment,
// or the terms of a tax that isn't charged in it.
bool isCopied(const TVyrItem &row, const Cell &cell)
{
    const auto *accrual = dynamic_cast<const TPaymentItem *>(&row);
    if (accrual && accrual->shares(cell.period).isBlank())
        return false;
    const bool isRepayment = cell.code == Payment::RepaidShare || cell.code == TermsCode::percent(Term::ShortRepayment)
        || cell.code == TermsCode::percent(Term::LongRepayment);
    return !isRepayment || row.GetData(cell.period, cell.code) != Fixed();
}

// `which` is a group of partners, or a kind of payments.
ViewButton forecastsTerms(int which)
{
    const auto run = [which](TPrimaryGridForm &form) {
        if (!form.shell().WarningOkCancel(u"Все данные, занесенные ранее пользователем, будут потеряны."_s))
            return;
        TProject &plan = form.GetProject();
        auto *const terms = dynamic_cast<CommandTarget *>(plan.family(form.table().spec().family));
        plan.command([&] { SendCommand(terms, {.id = Vm::AutoPrognose, .arg = which}); });
    };
    return {.text = u"Автопрогноз"_s, .hint = u"Автопрогноз"_s, .run = run, .enabled = isWritable};
}

TableSpec termsTable(int family, int which, const QString &amount, const QString &title)
{
    TableSpec t{.family = family};
    t.columns = {{.caption = u"%"_s, .longest = u"00000,000"_s}, {.caption = amount}};
    t.features = Feature::Outline;
    t.factors = Factors{.other = 1};
    t.entry.after = After::Down;
    t.entry.offersPeriod = false;
    t.look = termsLook;
    t.entry.refusal = refusePercent;
    t.entry.pasted = EntrySpec::Pasted::Always; // a repayment would follow the debt that an earlier one leaves
    t.entry.entering = [](TVyrItem &, const Cell &) { }; // the terms of a tax have no rate to work out
    t.menu = {copiesRow(), clearsRow(), copiesPeriod(isCopied), clearsPeriod()};
    t.buttons << forecastsTerms(which);
    t.exported = {.title = title, .sheetName = u"УСЛ_ОПЛ"_s};
    return t;
}

// A row that shows its whole amount while it is folded, and the lines of its terms while it is open.
RowRule foldingTerms(TVyrItem &row, const std::vector<RowInt> &whole, std::vector<RowRule> lines)
{
    RowRule rule{.from = &row,
        .take = Take::Tree,
        .editable = never,
        .opens = never,
        .lines = std::move(lines),
        .linesFold = true};
    for (const RowInt &code : whole)
        rule.codes.emplace_back(
            [code](const TVyrItem &of) { return of.HasMark(View::PaymentTerms) ? Cell::Name : code(of); });
    return rule;
}

RowRule debtBelow(const QString &caption, std::vector<RowInt> codes)
{
    return {.take = Take::Current, .caption = caption, .codes = std::move(codes), .editable = never};
}

std::vector<RowRule> partnerDebtsBelow(int group, const TermsColumns &columns)
{
    using namespace TermsCode;
    const std::vector<RowInt> longDebt = columns.codes(Cell::Name, LongDebt, ExciseInLongDebt, VatInLongDebt);
    if (group != RowGroup::Customers)
        return {debtBelow(u"Остаток кредиторской задолженности"_s, longDebt)};
    return {debtBelow(u"Остаток краткосрочной дебит. задолженности"_s,
                columns.codes(Cell::Name, ShortDebt, ExciseInShortDebt, VatInShortDebt)),
        debtBelow(u"Остаток долгосрочной дебит. задолженности"_s, longDebt)};
}

// Those with something sold or bought and, where there are several, their total; else the other counterparties.
std::vector<TVyrItem *> listedPartners(TSumPartnerItem &total)
{
    std::vector<TVyrItem *> rows;
    std::ranges::copy_if(
        total.branches(), std::back_inserter(rows), [](const TVyrItem *row) { return row->LiveChildCount() > 0; });
    if (rows.empty())
        rows.push_back(total.branches().back());
    if (rows.size() > 1)
        rows.push_back(&total);
    else
        TableModel::openAtFirst(*rows.front(), View::PaymentTerms);
    return rows;
}

ViewButton switchesExciseEntry()
{
    const auto hasExcise = [](const TVyrItem &row) {
        const auto *partner = dynamic_cast<const TPartnerItem *>(&row);
        return partner && partner->HasExcise();
    };
    const auto run = [](TPrimaryGridForm &form) {
        const auto &partner = dynamic_cast<const TPartnerItem &>(*form.currentRow());
        const bool byPercent = !partner.IsExciseByPercent();
        const auto change = [=](TVyrItem &row) { static_cast<TPartnerItem &>(row).SetExciseByPercent(byPercent); };
        runUnlessRefused(form.shell(), form.GetProject(), onRow(partner, change), {&partner},
            u"Акцизы, введенные вручную, будут рассчитаны заново."_s);
    };
    return {.text = u"Ввод акцизов вручную"_s,
        .hint = u"Нажата: ввод акцизов вручную. Отжата: расчет акцизов через %"_s,
        .run = run,
        .enabled = changesRowThat(hasExcise),
        .ticked = onRowThat([hasExcise](const TVyrItem &row) {
            return hasExcise(row) && !static_cast<const TPartnerItem &>(row).IsExciseByPercent();
        })};
}

bool mayCorrectVat(const TVyrItem &row, const Cell &)
{
    const auto *partner = dynamic_cast<const TPartnerItem *>(&row);
    return partner && partner->CanAdjustNDS();
}

TableSpec partnerTerms(TProject &project, int group, const QString &title)
{
    TSumPartnerItem &total = TPartnersFamily::of(project).total(group);
    const bool hasVat = group != RowGroup::Customers || !project.GetOptionE();
    const TermsColumns columns{.excise = hasVat && total.HasExcise(), .vat = hasVat};

    TableSpec t = termsTable(Family::Partners, group, hasVat ? u"Стоимость без НДС"_s : u"Стоимость"_s, title);
    if (columns.excise)
        t.columns.push_back({.caption = u"Акцизы"_s});
    if (columns.vat)
        t.columns.push_back({.caption = u"НДС"_s, .editable = never}); // it is corrected in a window of its own

    std::vector<RowRule> lines;
    for (const TPrognosDef &line : termsLines(group, project.GetEntType())) {
        RowRule &rule = lines.emplace_back(RowRule{.caption = line.caption(total), .codes = NoValues});
        rule.level = line.level(total) + 1;
        if (line.term)
            rule.codes = columns.ofTerm(*line.term, line.hasPercent);
    }
    for (TVyrItem *row : listedPartners(total))
        t.rows.push_back(foldingTerms(*row, columns.ofTerm(Term::Whole, false), lines));
    t.foot = partnerDebtsBelow(group, columns);

    if (group != RowGroup::AssetSuppliers)
        t.buttons << opensOfRow(View::VatCorrection, u"НДС"_s, u"Корректировка НДС"_s, mayCorrectVat);
    if (columns.excise)
        t.buttons << switchesExciseEntry();
    return t;
}

std::vector<RowRule> paymentLines(const TPaymentItem &row)
{
    static constexpr struct {
        int percent, amount, level;
    } table[] = {
        {Payment::WholeShare, Payment::Accrued, 1},
        {Payment::AtOnceShare, Payment::AtOnce, 2},
        {Payment::FromAdvanceShare, Payment::FromAdvance, 2},
        {Payment::LaterShare, Payment::Later, 2},
        {Cell::Name, Payment::Advance, 1},
        {Payment::RepaidShare, Payment::Repayment, 1},
    };
    std::vector<RowRule> lines;
    for (const auto &line : table) {
        lines.push_back({.caption = row.GetLineName(int(lines.size()) + 1), .codes = {line.percent, line.amount}});
        lines.back().level = line.level;
        if (line.amount == Payment::FromAdvance || line.amount == Payment::Repayment) // of what earlier periods left
            lines.back().editable = [](const TVyrItem &of, const Cell &cell) {
                return cell.period > 1 && storable(of, cell);
            };
    }
    return lines;
}

TableSpec accrualTerms(TProject &project, PaymentKind kind, const QString &title)
{
    TableSpec t = termsTable(Family::Payments, int(kind), u"Сумма"_s, title);
    for (TVyrItem *item : project.family(Family::Payments)->rows()) {
        auto &row = dynamic_cast<TPaymentItem &>(*item);
        const bool isWages = row.HasEcoFlag(EcoFlag::Staff);
        if (row.IsDeleted() || row.followsContributions() || isWages != (kind == PaymentKind::Wages))
            continue;
        if (isWages)
            t.rows.push_back({.from = &row, .take = Take::Tree, .codes = NoValues, .lines = paymentLines(row)});
        else
            t.rows.push_back(foldingTerms(row, {Cell::Name, Payment::Accrued}, paymentLines(row)));
    }
    t.foot = {debtBelow(u"Остаток кредиторской задолженности"_s, {Cell::Name, Payment::Payables})};
    return t;
}

class TIOPrognosMoneyForm final : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;

    std::vector<Page> describePages(const ViewContext &c) const override
    {
        std::vector<Page> pages;
        const auto add = [&](const QString &caption, int group, const QString &what) {
            pages.push_back({caption, partnerTerms(c.project, group, u"Условия оплаты "_s + what)});
        };
        const int activity = c.project.GetEntType();
        if (activity == Activity::Trade) {
            add(u"Приобретение товаров"_s, RowGroup::Suppliers, u"приобретаемых товаров"_s);
            add(u"Реализация товаров"_s, RowGroup::Customers, u"реализованных товаров"_s);
        } else {
            const QString sold = activity == Activity::Services ? u"услуг"_s : u"продукции"_s;
            add(u"Реализация "_s + sold, RowGroup::Customers, sold);
            add(u"Приобретение ресурсов"_s, RowGroup::Suppliers, u"материальных ресурсов"_s);
        }
        add(u"Приобретение ОС и НА"_s, RowGroup::AssetSuppliers, u"основных средств и нематериальных активов"_s);
        pages.push_back({u"Оплата труда"_s, accrualTerms(c.project, PaymentKind::Wages, u"Условия оплаты труда"_s)});
        pages.push_back(
            {u"Налоги и начисления"_s, accrualTerms(c.project, PaymentKind::Taxes, u"Условия выплаты налогов"_s)});
        return pages;
    }
};

} // namespace

void registerPaymentTermsView() { RegisterViewClass<TIOPrognosMoneyForm>(View::PaymentTerms); }
