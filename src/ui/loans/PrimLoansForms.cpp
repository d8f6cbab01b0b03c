#include "PrimLoansForms.h"

#include "base/Shell.h"
#include "model/session/ViewManager.h"
#include "model/variant/Project.h"
#include "ui/export/ExportSettings.h"
#include "ui/views/ViewButtons.h"
#include "widgets/ChoiceBox.h"
#include "widgets/Dialog.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QToolButton>

using namespace Qt::StringLiterals;

namespace {
constexpr int PanelMargin = 8, ColumnGap = 24;
}

// Its parts

void TfmPrimaryLoans::FormCreate()
{
    addList();
    m_descriptionLayout = new QHBoxLayout;
    m_descriptionLayout->setContentsMargins(PanelMargin, 0, PanelMargin, PanelMargin);
    m_descriptionLayout->setSpacing(ColumnGap);
    body()->addLayout(m_descriptionLayout);
    addDescription();
    TPrimaryGridForm::FormCreate();
    select(currentAgreement());
}

void TfmPrimaryLoans::addList()
{
    m_list = new ChoiceBox;
    m_list->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed); // a long name must not widen the window
    connect(m_list, &QComboBox::activated, this, [this](int index) {
        run({.run = [this, index](TPrimaryGridForm &) { select(agreements().at(std::size_t(index))); }});
        FillAgreements(); // goes back when a typed text was refused
    });
    const Wording words = wording();
    auto *const label = new QLabel(words.list);
    label->setBuddy(m_list);
    auto *const line = new QHBoxLayout;
    line->setContentsMargins(PanelMargin, PanelMargin, PanelMargin, PanelMargin);
    line->setSpacing(PanelMargin);
    line->addWidget(label);
    line->addWidget(m_list, 1);
    QStringList hints = {words.add.ofButton, words.edit.ofButton, words.remove.ofButton};
    for (const ViewButton &command : agreementCommands()) {
        auto *const button = new QToolButton;
        button->setToolTip(hints.takeFirst());
        button->setText(button->toolTip().section(u' ', 0, 0));
        button->setAutoRaise(true);
        button->setFocusPolicy(Qt::NoFocus);
        connect(button, &QToolButton::clicked, this, [this, command] { run(command); });
        line->addWidget(button);
        m_listButtons.push_back(button);
    }
    body()->addLayout(line);
}

Fields &TfmPrimaryLoans::addDescriptionColumn()
{
    m_description.push_back(new Fields);
    m_descriptionLayout->addWidget(m_description.back(), 1, Qt::AlignTop);
    return *m_description.back();
}

TableSpec TfmPrimaryLoans::describe(const ViewContext &) const
{
    TVyrItem *const agreement = currentAgreement();
    TableSpec table = agreement ? schedule(*agreement) : blankSchedule();
    table.menu = agreementCommands() << gap() << table.menu;
    return table;
}

void TfmPrimaryLoans::described()
{
    FillAgreements();
    const QList<ViewButton> commands = agreementCommands();
    for (std::size_t i = 0; i < m_listButtons.size(); ++i)
        m_listButtons[i]->setEnabled(commands[qsizetype(i)].enabled(*this));
    for (Fields *column : m_description)
        column->refresh();
}

void TfmPrimaryLoans::FillAgreements()
{
    const TVyrItem *const shown = currentAgreement();
    m_list->clear();
    for (const TVyrItem *agreement : agreements()) {
        m_list->addItem(agreement->GetName());
        if (agreement == shown)
            m_list->setCurrentIndex(m_list->count() - 1);
    }
}

QString TfmPrimaryLoans::check() const
{
    const TVyrItem *const agreement = currentAgreement();
    if (!agreement)
        return isReadOnly() ? QString() : u"Чтобы ввести соглашение, нажмите \"Добавить\""_s;
    for (const TErrorList *problems : {&agreement->GetFamily()->errors, &agreement->GetFamily()->warnings}) {
        for (const TErrorItem &problem : *problems) {
            if (ItemId::of(problem.GroupNo, problem.IdentNo) == agreement->id())
                return problem.Text;
        }
    }
    return {};
}

// The agreements

TVyrItem *TfmPrimaryLoans::currentAgreement() const
{
    const std::vector<TVyrItem *> all = agreements();
    const auto found = std::ranges::find(all, m_current, &TVyrItem::id);
    if (found != all.end())
        return *found;
    return all.empty() ? nullptr : all.back();
}

void TfmPrimaryLoans::select(const TVyrItem *agreement)
{
    const ItemId chosen = agreement ? agreement->id() : ItemId();
    const bool isOther = std::exchange(m_current, chosen) != chosen;
    describeAnew();
    if (isOther) {
        goToFirstEntry();
        go(GridStep::FirstPeriod);
    }
}

bool TfmPrimaryLoans::asksForTerms(Dialog &dialog, const TVyrItem &agreement, const RowCommand &setTerms)
{
    while (dialog.run()) {
        const std::vector<Loss> losses = lossesBy(GetProject(), onRow(agreement, setTerms), {&agreement});
        if (losses.empty() || shell().WarningOkCancel(textOf(losses)))
            return true;
    }
    return false;
}

void TfmPrimaryLoans::change(const std::function<const TVyrItem *()> &edit)
{
    const TVyrItem *shown = nullptr;
    GetProject().command([&] { shown = edit(); });
    select(shown);
    grid().setFocus();
}

QList<ViewButton> TfmPrimaryLoans::agreementCommands() const
{
    const auto self = [](TPrimaryGridForm &form) -> TfmPrimaryLoans & { return static_cast<TfmPrimaryLoans &>(form); };
    const auto canAdd = [this](const TPrimaryGridForm &) { return !isReadOnly(); };
    const auto canChange = [this](const TPrimaryGridForm &) { return !isReadOnly() && currentAgreement(); };
    const Wording words = wording();
    return {
        {words.add.inMenu, words.add.menuHint, [self](auto &form) { self(form).AddAgreement(); }, canAdd},
        {words.edit.inMenu, words.edit.menuHint,
            [self](auto &form) { self(form).EditAgreement(*self(form).currentAgreement()); }, canChange},
        {words.remove.inMenu, words.remove.menuHint,
            [self](auto &form) { self(form).DeleteAgreement(*self(form).currentAgreement()); }, canChange},
    };
}

void TfmPrimaryLoans::DeleteAgreement(TVyrItem &agreement)
{
    if (!shell().ConfirmYesNo(u"Удалить соглашение \"%1\"?"_s.arg(agreement.GetName())))
        return;
    change([&] {
        const TVyrItem *const next = neighbourOf(agreement);
        agreement.GetFamily()->Remove(agreement);
        return next;
    });
}

MoneyUnit TfmPrimaryLoans::unitOfVariant() const
{
    return {GetProject().GetCurrencyID(), double(GetProject().GetScaleValue())};
}

AgreementTerm TfmPrimaryLoans::wholePlan() const
{
    return {GetProject().periods().GetMinDate(), GetProject().periods().GetMaxDate()};
}

// Exports

Printout TfmPrimaryLoans::ExportAgreement(TVyrItem &agreement, ExportTarget target) const
{
    TableModel model(ViewKind());
    model.show(GetProject(), printedSchedule(agreement), period());
    Printout printout = printoutOf(model);
    // The terms tell the periods, and the money unit where the agreement has one of its own.
    printout.fields = headerFields(GetProject(), {}, model.spec().unit ? QString() : model.moneyUnit());
    completePrintout(printout, agreement, target);
    if (isWorkbook(target) && model.spec().exported.periodsPerPage > 0) // it holds for documents
        printout.tables.front().periodsPerPage = 0;
    // Unless the user has chosen, a sheet is printed across the page, and so is a long schedule in a document.
    printout.landscape = TVWParams::Load(ViewKind(), 0).landscape.value_or(printout.landscape || isWorkbook(target));
    return printout;
}

ExportChoices TfmPrimaryLoans::exportChoices() const
{
    ExportChoices choices = TPrimaryGridForm::exportChoices();
    choices.picksOrientation = true;
    return choices;
}

std::vector<Printout> TfmPrimaryLoans::printouts(ExportTarget target) const
{
    const std::vector<TVyrItem *> all = agreements();
    const bool hidden = IsHiddenView();
    std::vector<Printout> printed;
    for (TVyrItem *agreement : all) {
        if (target != ExportTarget::Workbook && !hidden && agreement != currentAgreement())
            continue;
        Printout &printout = printed.emplace_back(ExportAgreement(*agreement, target));
        if (target == ExportTarget::Workbook && (all.size() > 1 || wording().numbersOnlySheet))
            printout.title += u" %1"_s.arg(printed.size());
    }
    return printed;
}

QString TfmPrimaryLoans::whyNoExport(ExportTarget target) const
{
    if (currentAgreement())
        return {};
    const QString program = isWorkbook(target) ? u"Excel"_s : u"Word"_s;
    return u"Экспорт в MS %1 невозможен, так как отсутствуют %2 соглашения"_s.arg(program, wording().kinds);
}
