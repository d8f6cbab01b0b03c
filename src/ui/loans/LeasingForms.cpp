#include "LeasingForms.h"

#include "OneLeasing.h"

#include "base/Shell.h"
#include "model/economy/CalendarPoints.h"
#include "model/plan/taxes/Taxes.h"
#include "model/variant/Project.h"
#include "ui/dialogs/AskDeletion.h"
#include "ui/dialogs/RenameItemForm.h"
#include "ui/views/ViewButtons.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int LongestServiceName = 80;

const TCustomLeasingItem &asLeasingRow(const TVyrItem &row) { return static_cast<const TCustomLeasingItem &>(row); }

// Payments add up over the term; values, rates and single services don't.
bool addsUpOverTerm(const TVyrItem &row, const Cell &cell)
{
    using namespace LeasingKind;
    constexpr int flows[] = {Agreement, Accrued, ToPay, Vat, VatToPay, Depreciation, CreditFee, CommissionOnCost,
        CommissionOnAverageValue, CommissionOnEndValue, Services, PropertyTax};
    return std::ranges::count(flows, row.GetIdentNo()) > 0 && cell.code != TLeasingItem::Cumulative;
}

RowLook leasingLook(const TVyrItem &row, const Cell &)
{
    return plainOrHeading(row, row.GetIdentNo() == LeasingKind::Accrued || row.GetIdentNo() == LeasingKind::Agreement);
}

ViewButton::Test onLeasingRow(std::function<bool(const TCustomLeasingItem &)> test)
{
    return [test = std::move(test)](const TPrimaryGridForm &form) {
        return !form.table().readOnly && form.currentRow() && test(asLeasingRow(*form.currentRow()));
    };
}

ViewButton::Test onKinds(std::vector<int> kinds)
{
    return onLeasingRow(
        [kinds = std::move(kinds)](const auto &row) { return std::ranges::count(kinds, row.kind()) > 0; });
}

// A command of the menu that stands there only where it can be used.
ViewButton offeredIf(ViewButton button, const ViewButton::Test &test)
{
    button.offered = test;
    return button;
}

ViewButton labelled(ViewButton button, const QString &text)
{
    button.text = text;
    return button;
}

ViewButton hinted(ViewButton button, const QString &hint)
{
    button.hint = hint;
    return button;
}

QString commissionText(CommissionMethod method)
{
    const QStringList bases = {u"балансовой"_s, u"среднегодовой остаточной"_s, u"остаточной"_s};
    return u"Комиссионное вознаграждение лизингодателю рассчитывается от %1 стоимости имущества."_s.arg(
        bases[int(method)]);
}

} // namespace

void TfmLeasings::FormCreate()
{
    const TVyrItem *shown = family().FindItem(ItemId::of(family().currentGroup, LeasingKind::Agreement));
    if (const std::vector<TVyrItem *> all = agreements(); !all.empty())
        m_current = (shown ? shown : all.front())->id();
    TfmPrimaryLoans::FormCreate();
}

TLeasingFamily &TfmLeasings::family() const
{
    requireFamily(Family::Leasing);
    return dynamic_cast<TLeasingFamily &>(*GetProject().family(Family::Leasing));
}

std::vector<TVyrItem *> TfmLeasings::agreements() const { return family().rows(); }

TfmPrimaryLoans::Wording TfmLeasings::wording() const
{
    return {.list = u"&Название:"_s,
        .add = {u"&Добавить лизинговое соглашение ..."_s, u"Добавить лизинговое соглашение"_s},
        .edit = {u"&Изменить лизинговое соглашение"_s, u"Изменить лизинговое соглашение"_s},
        .remove = {u"&Удалить лизинговое соглашение"_s, u"Удалить лизинговое соглашение"_s},
        .kinds = u"лизинговые"_s,
        .numbersOnlySheet = true};
}

void TfmLeasings::described()
{
    TfmPrimaryLoans::described();
    family().currentGroup = currentLease() ? currentLease()->GetGroupNo() : -1;
}

// The table

TableSpec TfmLeasings::schedule(TVyrItem &agreement) const
{
    const auto &lease = static_cast<const TLeasingItem &>(agreement);
    const auto isShown = [](const TVyrItem &row, const Cell &) { return !asLeasingRow(row).isHidden(); };
    TVyrItem &accrued = lease.GetAgreementRow(LeasingKind::Accrued);
    for (TVyrItem *part : accrued.rowsBelow())
        TableModel::openAtFirst(*part, ViewKind());

    TableSpec table{.family = Family::Leasing, .look = leasingLook, .features = Feature::Outline | Feature::Charts};
    table.term = lease.term();
    table.unit = OwnUnit{lease.unit().scale, lease.unit().caption()};
    table.summed = addsUpOverTerm;
    table.rows = {{.from = &accrued, .listed = isShown, .magnitude = true}};
    for (int kind : {LeasingKind::PropertyTax, LeasingKind::Accrued, LeasingKind::ToPay, LeasingKind::VatRate,
             LeasingKind::Vat, LeasingKind::VatToPay}) {
        if (TCustomLeasingItem &row = lease.GetAgreementRow(kind); !row.isHidden())
            table.rows.push_back({.from = &row, .take = Take::Row, .magnitude = true});
    }
    const auto footer = [&](LeasingKind::Number total, int code) {
        return RowRule{
            .from = &agreement, .take = Take::Row, .caption = lease.GetAgreementRow(total).GetName(), .codes = {code}};
    };
    table.foot = {footer(LeasingKind::TotalWithVat, TLeasingItem::WithVat),
        footer(LeasingKind::GrandTotal, TLeasingItem::Cumulative)};
    table.dragging = Dragging{.movable = [](const TVyrItem &row) { return asLeasingRow(row).isService(); }};
    table.entry.pasted = EntrySpec::Pasted::Always; // VAT as it was would follow what else is pasted
    table.exported.widths = {80}; // with less its long names push the totals off the first page
    addCommands(table);
    return table;
}

ViewButton TfmLeasings::leaseCommand(
    const QString &text, const QString &hint, std::function<void(TLeasingItem &)> edit) const
{
    return {.text = text,
        .hint = hint,
        .run =
            [this, edit = std::move(edit)](TPrimaryGridForm &) {
                const auto editRow = [&](TVyrItem &row) { edit(static_cast<TLeasingItem &>(row)); };
                runUnlessRefused(shell(), GetProject(), onRow(*currentLease(), editRow), {currentLease()});
            },
        .enabled = [this](const TPrimaryGridForm &) { return !isReadOnly() && currentLease(); }};
}

void TfmLeasings::addCommands(TableSpec &table) const
{
    const QString evenly = u"Равномерно распределить данные в строку Лизинговые платежи к выплате"_s;
    const ViewButton copy = leaseCommand(u"Копировать в Лизинговые платежи к выплате"_s,
        u"Данные из строки \"Начисленные лизинговые платежи\"\nв строку \"Лизинговые платежи к выплате\""_s,
        &TLeasingItem::copyPayments);
    const ViewButton distribute = leaseCommand(evenly, evenly, &TLeasingItem::distributePayments);
    const ViewButton vat = leaseCommand(u"Перенести данные в строку НДС к выплате"_s,
        u"Данные из строки \"Начисленный НДС\" - в строку \"НДС к выплате\""_s, &TLeasingItem::copyVat);
    const ViewButton revert{.text = u"Восстановить норму амортизации"_s,
        .hint = u"Норма амортизационных отчислений была изменена ручным вводом.\nВосстановить исходное значение?"_s,
        .run = [this](TPrimaryGridForm &) { GetProject().command([this] { currentLease()->setManualNorm(false); }); },
        .enabled =
            [this](const TPrimaryGridForm &) {
                return !isReadOnly() && currentLease() && !currentLease()->IsAutomaticNorm();
            }};
    table.buttons = {
        labelled(copy, u"Платежи"_s), labelled(distribute, u"Равномерно"_s), labelled(vat, u"НДС"_s), gap(), revert};

    const auto onPayments = onKinds({LeasingKind::Accrued, LeasingKind::ToPay});
    const auto onServices =
        onLeasingRow([](const auto &row) { return row.kind() == LeasingKind::Services || row.isService(); });
    const auto onOwnService = onLeasingRow([](const auto &row) { return !row.IsStandard(); });
    table.menu = {
        copiesRow(),
        offeredIf(command(u"Добавление статьи ..."_s, &TfmLeasings::addService, onServices), onServices),
        offeredIf(command(u"Переименование статьи ..."_s, &TfmLeasings::renameService, onOwnService), onOwnService),
        offeredIf(command(u"Удаление статьи ..."_s, &TfmLeasings::deleteService, onOwnService), onOwnService),
        offeredIf(revert, onKinds({LeasingKind::Norm})),
        offeredIf(hinted(copy, u"Копировать данные в строку \"Лизинговые платежи к выплате\""_s), onPayments),
        offeredIf(distribute, onPayments),
        offeredIf(vat, onKinds({LeasingKind::Vat, LeasingKind::VatToPay})),
    };
}

// Agreements

void TfmLeasings::AddAgreement()
{
    // What is leased is mostly movable.
    const TDateManager &periods = GetProject().periods();
    const bool taxed = areMovablesTaxed(yearOfPeriod(periods, periods.lastIndex()));
    TfmOneLeasing dialog(
        {.term = wholePlan(), .unit = unitOfVariant(), .charges = {.propertyTax = taxed, .taxOnInitialValue = taxed}},
        periods, this);
    if (dialog.run())
        change([&] { return &family().addAgreement(dialog.terms()); });
}

void TfmLeasings::EditAgreement(TVyrItem &agreement)
{
    auto &lease = static_cast<TLeasingItem &>(agreement);
    TfmOneLeasing dialog(lease, this);
    const auto setTerms = [&](TVyrItem &row) { static_cast<TLeasingItem &>(row).setTerms(dialog.terms()); };
    if (!asksForTerms(dialog, lease, setTerms))
        return;
    change([&] {
        setTerms(lease);
        return &lease;
    });
}

TVyrItem *TfmLeasings::neighbourOf(const TVyrItem &agreement) const
{
    const std::vector<TVyrItem *> all = agreements();
    const auto next = std::ranges::find(all, &agreement) + 1;
    return next == all.end() ? nullptr : *next;
}

// Additional services

void TfmLeasings::addService()
{
    TLeasingItem &lease = *currentLease();
    TRenameItemForm dialog(u"Добавление статьи"_s, lease.proposeServiceName(), LongestServiceName, this);
    if (!dialog.run())
        return;
    const TVyrItem *service = nullptr;
    change([&] {
        service = &lease.addService(dialog.name(), currentRow());
        service->parent()->SetMark(ViewKind(), true);
        return &lease;
    });
    goToNew(*service);
}

void TfmLeasings::renameService()
{
    TVyrItem &service = *currentRow();
    TRenameItemForm dialog(u"Изменение названия статьи"_s, service.GetName(), LongestServiceName, this);
    if (!dialog.run())
        return;
    change([&] {
        service.SetName(dialog.name());
        return currentLease();
    });
}

void TfmLeasings::deleteService()
{
    TVyrItem &service = *currentRow();
    if (!askDeletion(shell(), {service.GetName(), holdsAmounts(service) ? DeletedData::Go : DeletedData::None}))
        return;
    change([&] {
        service.Host()->Remove(service);
        return currentLease();
    });
}

// Exports

void TfmLeasings::completePrintout(Printout &printout, const TVyrItem &agreement, ExportTarget target) const
{
    const LeasingItemCreateStruct terms = static_cast<const TLeasingItem &>(agreement).terms();
    const TDateManager &periods = GetProject().periods();
    const Fixed cost = terms.charges.cost.inUnits(terms.unit.scale);
    const bool onSingleSheet = target == ExportTarget::OwnWorkbook;
    printout.terms = {
        {u"Название"_s, terms.name},
        {u"Организация-лизингодатель"_s, terms.lessor},
        {u"Объект лизинга"_s, terms.object},
        {u"Стоимость объекта лизинга"_s,
            onSingleSheet ? NumberText::text(cost, 2, NumberText::Grouping::Thousands)
                          : DataPrecision().FormatValue(Kind::Money, cost)},
        {u"Срок соглашения"_s,
            u"с %1 по %2"_s.arg(startCaption(periods, terms.term.start), endCaption(periods, terms.term.end))
                .toLower()},
        {u"Денежная единица"_s, terms.unit.caption()},
    };
    if (target != ExportTarget::Workbook)
        printout.terms.push_back({commissionText(terms.charges.commission)});
}
