#include "LoanForms.h"

#include "LoanDialogs.h"
#include "LoanTexts.h"

#include "model/names/LoanRows.h"
#include "model/rows/ItemSums.h"
#include "model/variant/Project.h"
#include "ui/views/ViewButtons.h"
#include "widgets/MsgUtils.h"

#include <QKeyEvent>
#include <QLabel>

using namespace Qt::StringLiterals;

namespace {

const QString AddLoanHint = u"Добавить новое заемное соглашение"_s;
const QString EditLoanHint = u"Изменить текущее заемное соглашение"_s;
const QString DeleteLoanHint = u"Удалить текущее заемное соглашение"_s;

RowRule loanLine(TLoanItem::LoanSeriesCode code, const QString &caption)
{
    return {.take = Take::Row, .caption = caption, .codes = {int(code)}, .magnitude = true};
}

QString usageText(const LoanItemCreateStruct &terms)
{
    return terms.forInvestments ? u"инвестиционное"_s : u"текущее"_s;
}

QString annualRateText(const LoanItemCreateStruct &terms)
{
    const QString whole = NumberText::whole(terms.annualRate),
                  rounded = NumberText::text(terms.annualRate, 1, NumberText::Grouping::Thousands);
    return whole.size() > rounded.size() ? whole : rounded;
}

// The chart of an agreement shows its own money unit.
void completeLoanChart(TGraphicReflexList &chart)
{
    const auto &loan = static_cast<const TLoanItem &>(*chart.series.front().row());
    const auto allAre = [&](Kind kind) {
        return std::ranges::count(chart.series, kind, &TGraphicReflector::kind) == std::ssize(chart.series);
    };
    chart.title = u"%1 \"%2\""_s.arg(loanWords(loan.kind()).name, loan.GetName());
    chart.itemFamily = Family::Loans;
    chart.itemId = loan.id();
    if (allAre(Kind::Money) || allAre(Kind::Percent))
        chart.axisCaption = allAre(Kind::Money) ? loan.GetScaledCurrencyName() : u"проценты"_s;
    for (TGraphicReflector &series : chart.series) {
        series.OnGetData = [&series, scale = isMoney(series.kind) ? loan.terms().unit.scale : 1](int period) {
            return series.row() ? series.row()->GetData(period, series.code).inUnits(scale) : Fixed();
        };
    }
}

} // namespace

// Both

TLoansFamily &LoansForm::family() const
{
    requireFamily(Family::Loans);
    return dynamic_cast<TLoansFamily &>(*GetProject().family(Family::Loans));
}

std::vector<TVyrItem *> LoansForm::agreements() const
{
    std::vector<TVyrItem *> shown;
    std::ranges::copy_if(family().loans(), std::back_inserter(shown),
        [this](const TLoanItem *loan) { return loan->IsNewAgreement() == showsNewAgreements(); });
    return shown;
}

TableSpec LoansForm::schedule(TVyrItem &agreement) const
{
    TableSpec table{.family = Family::Loans, .features = Feature::Charts};
    table.rows = linesOf(static_cast<TLoanItem &>(agreement).kind());
    for (RowRule &line : table.rows)
        line.from = &agreement;
    table.look = [](const TVyrItem &, const Cell &) {
        return RowLook{.sign = TDataPrecision::SignStyle::NegativeInBrackets};
    };
    table.entry.pasted = EntrySpec::Pasted::Always; // interest as it was would follow what else is pasted
    table.menu = {copiesRow(), clearsRow()};
    return table;
}

// The captions of a credit. They show no values, so any row can stand behind them.
TableSpec LoansForm::blankSchedule() const
{
    TableSpec table{.family = Family::Loans, .rows = linesOf(LoanKind::Credit)};
    for (RowRule &line : table.rows) {
        line.from = family().FindItem(LoanRow::Total);
        line.codes = NoValues;
    }
    table.look = [](const TVyrItem &, const Cell &) { return RowLook(); };
    return table;
}

LoanItemCreateStruct LoansForm::proposedTerms() const
{
    const int number = family().NextAgreementIdent(showsNewAgreements());
    return {.isNewAgreement = showsNewAgreements(),
        .number = number,
        .name = u"Кредит %1"_s.arg(number),
        .unit = unitOfVariant(),
        .longTerm = true};
}

void LoansForm::setTerms(TLoanItem &loan, const LoanItemCreateStruct &terms)
{
    change([&] {
        loan.setTerms(terms);
        return &loan;
    });
}

void LoansForm::addTerm(Fields &fields, const QString &label, std::function<QString(const LoanItemCreateStruct &)> text)
{
    fields.shown(
        label, [this, text = std::move(text)] { return currentLoan() ? text(currentLoan()->terms()) : QString(); });
}

void LoansForm::completePrintout(Printout &printout, const TVyrItem &agreement, ExportTarget target) const
{
    printout.terms = printedTerms(static_cast<const TLoanItem &>(agreement), target);
    // More periods than these would leave an upright page only the smallest type.
    constexpr int MostPeriodsUpright = 4;
    const PrintTable &table = printout.tables.front();
    if (showsNewAgreements() && table.periods.size() > MostPeriodsUpright)
        printout.landscape = true;
}

// New agreements

TfmPrimaryLoans::Wording TfmLoanAggrements::wording() const
{
    return {.list = u"&Название:"_s,
        .add = {u"&Добавить ..."_s, u"Добавить заемное соглашение"_s, AddLoanHint},
        .edit = {u"&Изменить ..."_s, u"Изменить заемное соглашение"_s, EditLoanHint},
        .remove = {u"&Удалить ..."_s, u"Удалить заемное соглашение"_s, DeleteLoanHint},
        .kinds = u"кредитные"_s};
}

std::vector<RowRule> TfmLoanAggrements::linesOf(LoanKind kind) const
{
    std::vector<RowRule> lines;
    for (const TLoanItem::LoanSeriesCode code : TLoanItem::ScheduleLines)
        lines.push_back(loanLine(code, LoanRowCaptions(kind, code)));
    return lines;
}

TableSpec TfmLoanAggrements::schedule(TVyrItem &agreement) const
{
    auto &loan = static_cast<TLoanItem &>(agreement);
    TableSpec table = LoansForm::schedule(loan);
    table.unit = OwnUnit{loan.terms().unit.scale, loan.GetScaledCurrencyName()};
    table.chart.complete = completeLoanChart;
    table.exported.periodsPerPage = 7;

    ViewButton revert = command(RevertRateText, &TfmLoanAggrements::RevertRate,
        [this](const TPrimaryGridForm &) { return !isReadOnly() && currentLoan() && currentLoan()->hasTypedRate(); });
    revert.hint = RevertRateHint;
    revert.offered = revert.enabled;
    table.buttons << revert;
    table.menu << revert;
    return table;
}

TableSpec TfmLoanAggrements::printedSchedule(TVyrItem &agreement) const
{
    TableSpec table = schedule(agreement);
    table.term = static_cast<TLoanItem &>(agreement).term();
    return table;
}

void TfmLoanAggrements::addDescription()
{
    const auto caption = [this](QDate date) { return captionOfDate(GetProject().periods(), date); };
    Fields &loan = addDescriptionColumn();
    addTerm(loan, u"Тип заемных средств:"_s, [](const auto &terms) { return loanWords(terms.kind).name; });
    addTerm(loan, u"Кредитующая организация:"_s, &LoanItemCreateStruct::creditor);
    addTerm(loan, u"Срок соглашения:"_s,
        [caption](const auto &terms) { return caption(terms.term.start) + u" — "_s + caption(terms.term.end); });
    addTerm(loan, u"Использование заемных средств:"_s, usageText);
    addTerm(loan, u"Валюта:"_s, [](const auto &terms) { return terms.unit.caption(); });
    Fields &conditions = addDescriptionColumn();
    conditions.heading(u"Условия привлечения"_s);
    addTerm(conditions, u"Начало выплаты процентов:"_s,
        [caption](const auto &terms) { return caption(terms.interestStart); });
    addTerm(conditions, u"Режим начисления процентов:"_s,
        [](const auto &terms) { return terms.compound ? u"Сложные проценты"_s : u"Простые проценты"_s; });
    addTerm(conditions, u"Годовая процентная ставка, %:"_s, annualRateText);
}

void TfmLoanAggrements::go(GridStep step)
{
    if (!currentLoan() || (step != GridStep::FirstPeriod && step != GridStep::LastPeriod))
        return LoansForm::go(step);
    const PeriodRange term = currentLoan()->term();
    grid().setCurrent({table().columnOf({step == GridStep::FirstPeriod ? term.from : term.to}, 0), current().row});
}

void TfmLoanAggrements::AddAgreement()
{
    constexpr int UsualRate = 16;
    LoanItemCreateStruct proposed = proposedTerms();
    proposed.term = wholePlan();
    proposed.interestStart = proposed.term.start;
    proposed.annualRate = Fixed::whole(UsualRate);
    TfmAgreementDlg dialog(proposed, GetProject().periods(), this);
    if (dialog.run())
        change([&] { return &family().addLoan(dialog.terms()); });
}

void TfmLoanAggrements::EditAgreement(TVyrItem &agreement)
{
    auto &loan = static_cast<TLoanItem &>(agreement);
    TfmAgreementDlg dialog(loan, this);
    const auto tryTerms = [&](TVyrItem &copy) {
        LoanItemCreateStruct terms = dialog.terms();
        terms.kind = loan.kind(); // with another one it would not be found again
        static_cast<TLoanItem &>(copy).setTerms(terms);
    };
    if (asksForTerms(dialog, loan, tryTerms))
        setTerms(loan, dialog.terms());
}

void TfmLoanAggrements::RevertRate()
{
    GetProject().command([this] { currentLoan()->RevertRate(); });
}

// Debts of the start

TfmLoansReturn::~TfmLoansReturn()
{
    if (m_debt) // else it wasn't finished
        m_debt->disconnect(this); // it loses the focus while the window ends
}

TfmPrimaryLoans::Wording TfmLoansReturn::wording() const
{
    return {.list = u"&Кредитное соглашение:"_s,
        .add = {u"&Добавить ..."_s, u"Добавить кредитное соглашение"_s, AddLoanHint},
        .edit = {u"&Изменить"_s, u"Изменить кредитное соглашение"_s, EditLoanHint},
        .remove = {u"&Удалить ..."_s, u"Удалить кредитное соглашение"_s, DeleteLoanHint},
        .kinds = u"кредитные"_s};
}

std::vector<RowRule> TfmLoansReturn::linesOf(LoanKind kind) const
{
    return {loanLine(TLoanItem::Repaid, LoanRowCaptions(kind, TLoanItem::Repaid)),
        loanLine(TLoanItem::Balance, LoanRowCaptions(kind, TLoanItem::Balance)),
        loanLine(TLoanItem::InterestToPay, loanWords(kind).interest)};
}

void TfmLoansReturn::addDescription()
{
    Fields &debt = addDescriptionColumn();
    addTerm(debt, u"Тип заемных средств:"_s, [](const auto &terms) { return loanWords(terms.kind).plural; });
    addTerm(debt, u"Срок соглашения:"_s,
        [](const auto &terms) { return terms.longTerm ? u"Долгосрочное"_s : u"Краткосрочное"_s; });
    addTerm(debt, u"Использование заемных средств:"_s, usageText);

    m_debt = new TNumInp;
    m_debtLabel = addDescriptionColumn().add({}, m_debt);
    m_debt->installEventFilter(this);
    connect(m_debt, &TNumInp::valueEdited, this, [this](Fixed typed) { m_typedDebt = typed; });
    connect(m_debt, &QLineEdit::editingFinished, this, [this] { guarded([this] { storeDebt(); }); });
    connect(m_debt, &QLineEdit::returnPressed, this, [this] { grid().setFocus(); }); // where it is repaid
}

void TfmLoansReturn::described()
{
    LoansForm::described();
    const TLoanItem *const debt = currentLoan();
    m_debtLabel->setText(debt ? u'&' + loanWords(debt->kind()).debt : u"&Задолженность"_s);
    m_debt->setEnabled(debt && !isReadOnly());
    if (!m_typedDebt)
        showDebt();
}

void TfmLoansReturn::showDebt()
{
    m_typedDebt.reset();
    m_debt->setScale(unitOfVariant().scale);
    m_debt->setValue(currentLoan() ? currentLoan()->GetData(0, TLoanItem::Balance) : Fixed());
}

void TfmLoansReturn::storeDebt()
{
    if (!m_typedDebt || !ViewLink() || !currentLoan())
        return;
    const Fixed amount = std::max(*m_typedDebt, Fixed() - *m_typedDebt);
    GetProject().command([&] { currentLoan()->SetData(0, TLoanItem::Balance, amount); });
    showDebt();
}

bool TfmLoansReturn::CommitEdit()
{
    if (!m_debt->validate())
        return false;
    storeDebt();
    return LoansForm::CommitEdit();
}

void TfmLoansReturn::DiscardEdit()
{
    showDebt();
    LoansForm::DiscardEdit();
}

bool TfmLoansReturn::eventFilter(QObject *watched, QEvent *event)
{
    if (watched != m_debt)
        return LoansForm::eventFilter(watched, event);
    if (event->type() != QEvent::KeyPress || static_cast<QKeyEvent *>(event)->key() != Qt::Key_Escape)
        return false;
    showDebt();
    return true;
}

void TfmLoansReturn::AddAgreement()
{
    TfmReturn1Loan dialog(proposedTerms(), true, this);
    if (!dialog.run())
        return;
    change([&] { return &family().addLoan(dialog.terms()); });
    m_debt->setFocus();
}

void TfmLoansReturn::EditAgreement(TVyrItem &agreement)
{
    auto &debt = static_cast<TLoanItem &>(agreement);
    TfmReturn1Loan dialog(debt.terms(), false, this);
    if (dialog.run())
        setTerms(debt, dialog.terms());
}
