#include "LoanItem.h"

#include "model/economy/CalendarPoints.h"
#include "model/economy/PeriodText.h"
#include "model/problems/ProblemTable.h"

using namespace Qt::StringLiterals;

namespace {

// A loan's group is its kind counted from one of these.
constexpr int FirstDebtGroup = 1, FirstAgreementGroup = 4, LoanKinds = 3;

constexpr ValueColumn moneyColumn(int code, bool entered)
{
    return {.code = code, .column = code, .money = Money::Own, .firstPeriod = 0, .entered = entered};
}

constexpr ValueColumn loanColumns[] = {
    moneyColumn(TLoanItem::Balance, false),
    moneyColumn(TLoanItem::Obtained, true),
    moneyColumn(TLoanItem::Repaid, true),
    moneyColumn(TLoanItem::InterestAccrued, false),
    moneyColumn(TLoanItem::InterestToPay, true),
    moneyColumn(TLoanItem::InterestRest, false),
    moneyColumn(TLoanItem::InterestCumulative, false),
    {.code = TLoanItem::PeriodRate, .column = TLoanItem::PeriodRate, .kind = Kind::Percent, .firstPeriod = 0},
};

// In the order of the columns.
constexpr Fixed LoanPeriod::*loanFields[] = {
    &LoanPeriod::balance,
    &LoanPeriod::obtained,
    &LoanPeriod::repaid,
    &LoanPeriod::accrued,
    &LoanPeriod::toPay,
    &LoanPeriod::interestRest,
    &LoanPeriod::cumulative,
    &LoanPeriod::rate,
};
constexpr PeriodRange everyLoanColumn{0, int(std::size(loanFields)) - 1};

QString LoanKindWord(LoanKind kind) { return QStringList{u"кредиту"_s, u"займу"_s, u"бюджетной ссуде"_s}[int(kind)]; }

} // namespace

QString LoanRowCaptions(LoanKind kind, TLoanItem::LoanSeriesCode line)
{
    const auto byKind = [kind](const char16_t *credit, const char16_t *loan, const char16_t *budgetLoan) {
        return QString::fromUtf16(std::array{credit, loan, budgetLoan}[std::size_t(kind)]);
    };
    switch (line) {
    case TLoanItem::Obtained: return byKind(u"Получение кредита", u"Получение займа", u"Получение ссуды");
    case TLoanItem::Repaid: return byKind(u"Возврат кредита", u"Возврат займа", u"Возврат ссуды");
    case TLoanItem::Balance:
        return byKind(u"Остаток непогашенного кредита", u"Остаток непогашенного займа", u"Остаток непогашенной ссуды");
    case TLoanItem::PeriodRate:
        return byKind(
            u"Процентная ставка по кредиту, %", u"Процентная ставка по займу, %", u"Процентная ставка по ссуде, %");
    case TLoanItem::InterestAccrued:
        return byKind(
            u"Начисленные проценты по кредиту", u"Начисленные проценты по займу", u"Начисленные проценты по ссуде");
    case TLoanItem::InterestToPay: return u"Проценты к выплате"_s;
    case TLoanItem::InterestRest: return u"Остаток невыплаченных процентов"_s;
    default: return {};
    }
}

void registerLoanItem()
{
    static constexpr RowClass loanClass[] = {{TLoanItem::ClassName, makeRow<TLoanItem>, loanColumns}};
    registerRows(loanClass);
}

// Terms

bool TLoanItem::IsNewAgreement() const { return GetGroupNo() >= FirstAgreementGroup; }

LoanKind TLoanItem::kind() const { return LoanKind(std::max(GetGroupNo() - FirstDebtGroup, 0) % LoanKinds); }

LendingBudget TLoanItem::budget() const
{
    if (has(RegionalBudget))
        return LendingBudget::Regional;
    return has(LocalBudget) ? LendingBudget::Local : LendingBudget::Federal;
}

PeriodRange TLoanItem::term() const
{
    return IsNewAgreement() ? m_term.in(variant()->periods()) : PeriodRange{1, lastPeriod()};
}

LoanItemCreateStruct TLoanItem::terms() const
{
    return {.isNewAgreement = IsNewAgreement(),
        .kind = kind(),
        .number = GetIdentNo(),
        .name = GetName(),
        .creditor = m_creditor,
        .term = m_term,
        .interestStart = m_interestStart,
        .unit = m_unit,
        .annualRate = m_annualRate,
        .budget = budget(),
        .longTerm = isLongTerm(),
        .forInvestments = isForInvestments(),
        .compound = has(Compound),
        .rateTyped = hasTypedRate(),
        .interestTyped = !m_typedInterest.empty()};
}

void TLoanItem::setTerms(const LoanItemCreateStruct &terms)
{
    setId(ItemId::of((terms.isNewAgreement ? FirstAgreementGroup : FirstDebtGroup) + int(terms.kind), terms.number));
    SetName(terms.name);
    if (!terms.isNewAgreement)
        set(LongTerm, terms.longTerm);
    else if (terms.term != m_term) // older files hold terms that a shorter plan has cut
        set(LongTerm, terms.term.start.addYears(1) <= terms.term.end);
    set(ForInvestments, terms.forInvestments);
    set(Compound, terms.compound);
    set(RegionalBudget, terms.budget == LendingBudget::Regional);
    set(LocalBudget, terms.budget == LendingBudget::Local);
    m_creditor = terms.creditor;
    m_term = terms.term;
    m_interestStart = terms.interestStart;
    m_unit = terms.unit;
    m_annualRate = terms.annualRate;
    if (!terms.rateTyped)
        m_typedRates.clear();
    if (!terms.interestTyped)
        m_typedInterest.clear();
    reshaped();
}

void TLoanItem::RevertRate()
{
    m_typedRates.clear();
    reshaped();
}

void TLoanItem::SetDeleted(bool deleted)
{
    set(Removed, deleted);
    if (deleted)
        ClearAllData();
}

void TLoanItem::ShiftByMonths(int months)
{
    m_term = m_term.shifted(months);
    m_interestStart = m_interestStart.addMonths(months);
}

// Values

Fixed TLoanItem::owed(int period, PeriodRange knownTerm) const
{
    return TDescItem::GetData(period < knownTerm.from ? 0 : std::min(period, knownTerm.to), Balance);
}

Fixed TLoanItem::GetData(int period, int code) const
{
    const int series = code % Converted;
    if (code < 0 || code >= Held + Converted + Converted)
        return TDescItem::GetData(period, code);
    if (series == InterestCumulative || (series == PeriodRate && period == 0))
        return {};
    return code >= Held && series == Balance ? owed(period) : TDescItem::GetData(period, series);
}

void TLoanItem::SetData(int period, int code, Fixed amount)
{
    if (code == InterestCumulative)
        return;
    TDescItem::SetData(period, code, code == PeriodRate ? amount : toKopecks(amount));
    if (!IsNewAgreement() || !variant()->followsEdits() || (code != PeriodRate && code != InterestToPay))
        return;
    (code == PeriodRate ? m_typedRates : m_typedInterest).enter(period);
    reshaped(); // a 0 in an empty cell counts too, if interest falls due by the same command
}

bool TLoanItem::CanStoreValue(int period, int code) const
{
    if (!TDescItem::CanStoreValue(period, code) || !term().contains(period))
        return false;
    return IsNewAgreement() || ((code == Repaid || code == InterestToPay) && value(0, Balance) > Fixed());
}

bool TLoanItem::isTyped(int period, int column) const
{
    if (IsNewAgreement() && column == PeriodRate)
        return m_typedRates.contains(period);
    if (IsNewAgreement() && column == InterestToPay)
        return m_typedInterest.contains(period);
    return value(period, column) != Fixed() && CanStoreValue(period, column);
}

LoanTerms TLoanItem::scheduleTerms() const
{
    const TDateManager &periods = variant()->periods();
    return {.annualRate = m_annualRate,
        .term = term(),
        .interestStart = periodOfDate(periods, m_interestStart),
        .periodsPerYear = periodsPerYear(periods.kind()),
        .compound = has(Compound),
        .scale = m_unit.scale,
        .planScale = double(variant()->GetScaleValue())};
}

LoanSeries TLoanItem::storedSeries() const
{
    LoanSeries series(std::size_t(lastPeriod() + 1));
    for (int period : PeriodRange{0, lastPeriod()}) {
        for (int column : everyLoanColumn)
            series[std::size_t(period)].*loanFields[column] = value(period, column);
        series[std::size_t(period)].rateTyped = m_typedRates.contains(period);
        series[std::size_t(period)].interestTyped = m_typedInterest.contains(period);
        series[std::size_t(period)].interestJustTyped = m_typedInterest.isNew(period);
    }
    return series;
}

void TLoanItem::evaluate(PeriodRange)
{
    LoanSeries series = storedSeries();
    if (IsNewAgreement())
        runLoan(series, scheduleTerms());
    else
        EvaluateExistingDebt(series);
    for (int column : everyLoanColumn)
        storeEach(
            {1, lastPeriod()}, column, [&](int period) { return series[std::size_t(period)].*loanFields[column]; });
    if (IsNewAgreement())
        settleTyped(series);
}

void TLoanItem::settleTyped(const LoanSeries &series)
{
    const Fixed agreed = agreedRate(scheduleTerms());
    const PeriodRange periods = term();
    m_typedRates.settle(periods, [&](int period) { return series[std::size_t(period)].rate == agreed; });
    m_typedInterest.settle(periods, [&](int period) {
        const LoanPeriod &now = series[std::size_t(period)];
        return now.toPay == toKopecks(now.accrued);
    });
    store(0, PeriodRate, m_typedInterest.asValue());
    set(RateTyped, hasTypedRate());
    set(Manual, hasTypedRate() || !m_typedInterest.empty());
}

// Checks

void TLoanItem::CheckLoan()
{
    if (IsNewAgreement())
        checkAgreement();
    else
        checkOpeningDebt();
}

// By the end of a period no more can be repaid than was obtained by then. What is left may be paid after the plan's
// end.
void TLoanItem::checkAgreement()
{
    const auto shown = [this](Fixed amount) { return amount.inUnits(m_unit.scale); };
    const QString word = LoanKindWord(kind()), unit = m_unit.caption().toLower();
    const PeriodRange periods = term();
    Fixed obtained = value(0, Balance), repaid;
    for (int period : periods) {
        obtained += value(period, Obtained);
        repaid += value(period, Repaid);
        const Fixed excess = shown(repaid - obtained);
        if (excess > Fixed()) {
            return AddError(period, Problem::NewLoanOverpaid, word, GetName(),
                PeriodText(*this, period, MonthCase::Genitive), shown(repaid), unit, shown(obtained), unit, excess,
                unit);
        }
    }
    if (m_term.wholeIn(variant()->periods()).to > periods.to)
        return;
    const Fixed rest = shown(obtained - repaid), unpaidInterest = value(periods.to, InterestRest),
                interestPaidTooMuch = shown(Fixed() - unpaidInterest);
    if (rest > Fixed()) {
        AddWarning(periods.to, Problem::NewLoanNotRepaid, word, GetName(), shown(repaid), unit, shown(obtained), unit,
            rest, unit);
    }
    if (unpaidInterest > roundingOfEntries(m_unit, periods))
        AddWarning(periods.to, Problem::InterestNotPaid, word, GetName(), shown(unpaidInterest), unit);
    if (interestPaidTooMuch > Fixed())
        AddError(periods.to, Problem::InterestOverpaid, word, GetName(), interestPaidTooMuch, unit);
}

void TLoanItem::checkOpeningDebt()
{
    constexpr Fixed Negligible = Fixed::fromRaw(5);
    const Fixed rest = value(lastPeriod(), Balance).inUnits(variant()->GetScaleValue());
    const QString word = LoanKindWord(kind()), unit = variant()->GetMoneyUnitCaption().toLower();
    if (rest > Negligible)
        AddWarning(lastPeriod(), Problem::OpeningLoanNotRepaid, word, GetName(), rest, unit);
    if (rest < Fixed())
        AddError(lastPeriod(), Problem::OpeningLoanOverpaid, word, GetName(), Fixed() - rest, unit);
}

// Other variants and files

// A loan that is running when the other variant starts enters it with what is owed then.
void TLoanItem::CloneTo(TVyrItem &target) const
{
    auto &copy = dynamic_cast<TLoanItem &>(target);
    const VariantContext &other = *copy.variant();
    const UpdateLock lock(copy);
    LoanItemCreateStruct agreed = terms();
    if (!IsNewAgreement())
        agreed.unit = {other.GetCurrencyID(), double(other.GetScaleValue())};
    copy.setTerms(agreed);
    copy.SetFlags(Flags());
    m_typedRates.copyTo(copy.m_typedRates, variant()->periods(), other.periods());
    m_typedInterest.copyTo(copy.m_typedInterest, variant()->periods(), other.periods());
    for (int column : {Obtained, Repaid, InterestToPay, PeriodRate})
        regroupColumn(*this, copy, column);
    const int last = lastPeriodBefore(variant()->periods(), other.periods());
    for (int column : {Balance, InterestToPay, InterestRest, InterestCumulative})
        copy.store(0, column, value(last < term().from ? 0 : last, column));
}

void TLoanItem::SaveHeadToStream(TagWriter &writer) const
{
    constexpr int NoConversionCurrency = INT32_MIN;
    TDescItem::SaveHeadToStream(writer);
    writer.WriteString(m_creditor);
    for (QDate date : {m_term.start, m_term.end, m_interestStart})
        writeDate(writer, date);
    writer.WriteInteger(isForInvestments() ? 0 : 1);
    writer.WriteFloat(m_unit.scale);
    writer.WriteInteger(NoConversionCurrency);
    writer.WriteInteger(m_unit.currency);
    writer.WriteFloat(double(m_annualRate.toReal()));
    writer.WriteInteger(has(Compound));
}

void TLoanItem::LoadHeadFromStream(TagReader &reader)
{
    TDescItem::LoadHeadFromStream(reader);
    m_creditor = reader.ReadString();
    for (QDate *date : {&m_term.start, &m_term.end, &m_interestStart})
        *date = readDate(reader);
    reader.ReadInteger(); // the usage: the flags tell it too
    m_unit.scale = readScale(reader);
    reader.ReadInteger(); // the currency to convert from: all rates are 1
    m_unit.currency = Currency::IsoCurrencyFromOldId(reader.ReadInteger(), fileVersion());
    m_annualRate = Fixed::fromReal(reader.ReadFloat()).value_or(Fixed());
    reader.ReadInteger(); // the regime: the flags tell it too
    if (has(Manual)) {
        m_typedRates.read({}, {1, lastPeriod()});
        m_typedInterest.read(value(0, PeriodRate), {1, lastPeriod()});
    }
}
