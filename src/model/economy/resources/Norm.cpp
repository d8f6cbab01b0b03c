#include "NormList.h"

#include "model/economy/revenue/ProductCode.h"

#include <algorithm>

namespace {

double quotientOrZero(double dividend, double divisor) { return divisor != 0 ? dividend / divisor : 0; }

bool isWorkedOutOnRequest(int code)
{
    using namespace NormValue;
    return code == SoldMoney || code == StockUnitMoney || code == StockUnitQuantity || code >= FinalMoney;
}

// Sums of reals depend on their order in the last digit, so it must not be the order in which norms were entered.
auto orderOfAdding(const Norm *norm) { return norm->resource().id().packed(); }

} // namespace

void PeriodReals::grow(int lastPeriod) { m_values.resize(std::size_t(lastPeriod) + 1); }

Norm::~Norm()
{
    if (m_target)
        m_target->detach(*this);
}

double Norm::finishedQuantity(int period) const
{
    return m_list->inMoney() ? quotientOrZero(forOutput(period), m_list->price(period)) : forOutput(period);
}

bool Norm::hasEntries() const
{
    for (int period = 0; period <= m_product->lastPeriod(); ++period) {
        if (norm[period] != 0 || consumed[period] != 0)
            return true;
    }
    return openingInProgress.value_or(0) != 0;
}

// Where the norm follows, what waits as an entry for a period without output isn't that of one with output.
std::optional<int> Norm::firstForOutput() const
{
    const bool areEntered = !norm.isEmpty() && m_result != Result::Norm;
    for (int period = 1; areEntered && period <= m_product->lastPeriod(); ++period) {
        if (norm[period] != 0 && volume(period) > 0)
            return period;
    }
    return std::nullopt;
}

// Norms for the whole output have none for a period without.
std::optional<int> Norm::periodOfOpeningNorm() const
{
    return m_list->entry() == Entry::Unit ? std::optional(1) : firstForOutput();
}

double Norm::normOfOpeningStock() const
{
    const std::optional<int> period = periodOfOpeningNorm();
    if (!period)
        return openingNorm;
    return m_list->entry() == Entry::Unit ? norm[*period] : norm[*period] / volume(*period);
}

// Without output a norm for the whole of it is 0. If no entered one has any, the first is kept for one unit.
void Norm::convertToVolume()
{
    const int last = m_product->lastPeriod();
    const double first = norm[1];
    for (int period = 1; period <= last; ++period) {
        norm.set(period, norm[period] * volume(period), last);
        if (m_result == Result::Norm)
            workedOut.set(period, workedOut[period] * volume(period), last);
    }
    openingNorm = firstForOutput() ? 0 : first;
}

// A period without output takes the norm of the one before, or the first that there is.
void Norm::convertToUnit()
{
    const int last = m_product->lastPeriod();
    const std::optional<int> first = firstForOutput();
    double latest = first ? norm[*first] / volume(*first) : openingNorm;
    for (int period = 1; period <= last; ++period) {
        const double made = volume(period);
        if (made != 0)
            latest = norms()[period] / made;
        norm.set(period, made != 0 ? norm[period] / made : latest, last);
        if (m_result == Result::Norm)
            workedOut.set(period, latest, last);
    }
    openingNorm = 0;
}

// What leaves work in progress was taken from the store at older prices too: first in, first out. Where a percentage
// stays, the same part of all that is there must leave, else the consumption would become another.
std::vector<double> Norm::finishedInOtherMeasure(const std::function<double(int period)> &factorOf) const
{
    std::vector<double> finished;
    if (isBlank() || !HasWIP() || m_result == Result::Norm)
        return finished;
    const bool wasInMoney = m_list->inMoney();
    const PeriodReals &held = wasInMoney ? inProgressMoney : inProgressQuantity;
    double heldThen = inProgressMoney[0] * (wasInMoney ? factorOf(0) : 1);
    for (int period : PeriodRange{1, m_product->lastPeriod()}) {
        const double opening = held[period - 1], available = opening + used(period), leaving = forOutput(period);
        const double factor = factorOf(period), availableThen = heldThen + used(period) * factor;
        double leavingThen = leaving * factor;
        if (m_result == Result::Consumption && available > 0)
            leavingThen = leaving / available * availableThen;
        else if (m_result == Result::None && leaving > 0)
            leavingThen = leaving < opening ? heldThen * leaving / opening : heldThen + (leaving - opening) * factor;
        finished.push_back(leavingThen);
        heldThen = m_result == Result::Consumption ? availableThen * quotientOrZero(held[period], available)
                                                   : std::max(availableThen - leavingThen, 0.0);
    }
    return finished;
}

void Norm::finish(std::span<const double> amounts)
{
    const bool perUnit = m_list->entry() == Entry::Unit;
    for (int period = 1; double amount : amounts) {
        if (amount != 0)
            norm.set(period, perUnit ? amount / volume(period) : amount, m_product->lastPeriod());
        ++period;
    }
}

// Norms in money leave out customs and excise, by which the opening balance is estimated too. So the old estimate stays
// while they are in money.
void Norm::keepOpening()
{
    if (m_result != Result::None || openingInProgress || !HasWIP() || inProgressQuantity[0] == 0)
        return;
    openingInProgress = inProgressQuantity[0];
    keepsOpening = true;
}

void Norm::estimateOpening()
{
    if (m_result == Result::None && std::exchange(keepsOpening, false))
        openingInProgress.reset();
}

double Norm::GetValue(int period, int code) const
{
    if (!m_product || period < 0 || period > m_product->lastPeriod())
        return 0;
    if (isWorkedOutOnRequest(code) && m_list->isForProducts() && !m_product->variant()->GetIsFact())
        return plannedValue(period, code);
    const bool inMoney = m_list->inMoney(), perUnit = m_list->entry() == Entry::Unit;
    const double shown = norms()[period];
    const auto inOneUnit = [&] { return perUnit ? shown : quotientOrZero(shown, volume(period)); };
    switch (code) {
    case NormValue::Entered: return shown;
    case NormValue::ForOutput: return forOutput(period);
    case NormValue::FinishedQuantity: return finishedQuantity(period);
    case NormValue::FinishedMoney: return finishedMoney(period);
    case NormValue::UsedMoney: return usedMoney(period);
    case NormValue::UsedQuantity: return inMoney ? quotientOrZero(used(period), m_list->price(period)) : used(period);
    case NormValue::UnitQuantity: return inMoney ? quotientOrZero(inOneUnit(), m_list->price(period)) : inOneUnit();
    case NormValue::UnitMoney:
        if (HasWIP())
            return quotientOrZero(passed[period], volume(period));
        return inMoney ? inOneUnit() : inOneUnit() * m_list->price(period);
    case NormValue::OpeningMoney: return period == 0 && HasWIP() ? inProgressMoney[0] : 0;
    case NormValue::StockUnitMoney: // a service has no stock
        return m_list->isForProducts() ? stockUnitMoney[period] : inOneUnit();
    case NormValue::StockUnitQuantity: return stockUnitQuantity[period];
    case NormValue::SoldMoney:
        return GetValue(period, NormValue::StockUnitMoney) * ofProduct(period, EcoColumn::Quantity);
    case NormValue::OpeningInProgress:
        if (period != 0 || !HasWIP())
            return 0;
        return inMoney ? inProgressMoney[0] : inProgressQuantity[0];
    case NormValue::InProgressQuantity: return inProgressQuantity[period];
    case NormValue::InProgressMoney: return inProgressMoney[period];
    default: return 0;
    }
}

void Norm::edited(int period)
{
    m_remembered.reset();
    if (m_target)
        m_target->m_filledNorms.reset();
    m_list->changed(period);
}

void Norm::SetValue(int period, int code, double value)
{
    if (code == NormValue::OpeningInProgress && period == 0) {
        const std::optional<double> entered = value < 0 ? std::nullopt : std::optional(value);
        const bool wasEstimate = std::exchange(keepsOpening, false);
        if (m_result == Result::Norm)
            norm.set(1, 0, resource().lastPeriod());
        if (std::exchange(openingInProgress, entered) != entered || wasEstimate)
            edited(0);
        return;
    }
    const auto put = [&](PeriodReals &values, double number) {
        if (period > 0 && values.set(period, number, resource().lastPeriod()))
            edited(period);
    };
    const bool isConsumption = code == NormValue::UsedMoney || code == NormValue::UsedQuantity;
    if (isConsumption && period == 1) {
        if (!std::exchange(entersFirstConsumption, true))
            edited(period);
        if (m_result == Result::Norm)
            put(norm, 0);
    }
    if (code == NormValue::Entered)
        put(norm, value);
    else if (isConsumption)
        put(consumed, value);
    else if (code == NormValue::FinishedMoney)
        put(passed, value);
    else if (code == NormValue::FinishedQuantity && m_product && period > 0 && period <= m_product->lastPeriod())
        put(norm, m_list->entry() == Entry::Unit ? quotientOrZero(value, std::max(volume(period), 0.0)) : value);
}

void Norm::ClearValues()
{
    for (PeriodReals *values : {&norm, &consumed, &workedOut, &passed, &stockUnitMoney, &stockUnitQuantity,
             &inProgressQuantity, &inProgressMoney})
        values->clear();
    openingInProgress.reset();
    openingNorm = 0;
    entersFirstConsumption = keepsOpening = false;
    m_result = Result::None;
    edited(0);
}

void Norm::consumeByNorm()
{
    for (int period : PeriodRange{1, m_product->lastPeriod()})
        consumed.set(period, forOutput(period), m_product->lastPeriod());
    edited(1);
}

bool Norm::hasOwnConsumption() const
{
    bool isByNorm = true, isNothing = true;
    for (int period : PeriodRange{1, m_product->lastPeriod()}) {
        isByNorm &= consumed[period] == forOutput(period);
        isNothing &= consumed[period] == 0;
    }
    return !isByNorm && !isNothing;
}

void Norm::forgetConsumptionByNorm()
{
    if (hasOwnConsumption())
        return;
    consumed.clear();
    entersFirstConsumption = false;
}

// A norm gets as many digits as one would type.
void Norm::setResult(Result result)
{
    constexpr int Digits = 12;
    m_remembered.reset();
    const Result before = std::exchange(m_result, result);
    const int last = m_product->lastPeriod();
    for (int period : PeriodRange{1, before == Result::None || workedOut.isEmpty() ? 0 : last}) {
        if (before == Result::Consumption)
            consumed.set(period, workedOut[period], last);
        else if (workedOut[period] != norm[period])
            norm.set(period, QString::number(workedOut[period], 'g', Digits).toDouble(), last);
    }
    workedOut.clear();
}

void Norm::switchResult(Result result, std::vector<Fixed> output)
{
    auto before = std::make_unique<Remembered>(*this, m_result, std::move(output));
    setResult(result);
    m_remembered = std::move(before);
}

bool Norm::takeBack(Result result, std::span<const Fixed> output)
{
    if (!m_remembered || m_remembered->result != result || !std::ranges::equal(m_remembered->output, output))
        return false;
    static_cast<NormEntries &>(*this) = std::move(m_remembered->entries);
    m_remembered.reset();
    m_result = result;
    workedOut.clear();
    return true;
}

Norm::Content Norm::contentAfter(Content before, int period) const
{
    const double stock = std::max(ofProduct(period - 1, ProductColumn::Stock), 0.0);
    const double made = std::max(volume(period), 0.0);
    Content all{before.money * stock, before.quantity * stock};
    if (made > 0) {
        all.money += finishedMoney(period) / m_product->variant()->GetDenominationFactor(period); // today's roubles
        all.quantity += m_list->inMoney() ? 0 : forOutput(period);
    }
    return {quotientOrZero(all.money, stock + made), quotientOrZero(all.quantity, stock + made)};
}

Norm::Content Norm::contentAt(int period) const
{
    Content content; // a plan's opening stock is taken to be made like its first output
    if (!m_product->variant()->GetIsFact() && !m_list->inMoney())
        content.quantity = GetValue(1, NormValue::UnitQuantity);
    for (int earlier : PeriodRange{1, period})
        content = contentAfter(content, earlier);
    return content;
}

void Norm::openWith(Content content)
{
    if (content.money == 0 && content.quantity == 0)
        return;
    const int last = resource().lastPeriod();
    norm.upTo(last); // so that it isn't blank
    stockUnitMoney.set(0, content.money, last);
    stockUnitQuantity.set(0, content.quantity, last);
}

void Norm::CalcRealizeData(int period)
{
    if (period < 1 || !m_list->isForProducts())
        return;
    const Content content = contentAfter({stockUnitMoney[period - 1], stockUnitQuantity[period - 1]}, period);
    stockUnitMoney.set(period, content.money, m_product->lastPeriod());
    stockUnitQuantity.set(period, content.quantity, m_product->lastPeriod());
}

// The product's side

NormTarget::~NormTarget()
{
    for (std::vector<Norm *> *listed : {&m_norms, &m_semiProductNorms}) {
        while (!listed->empty())
            listed->back()->list().erase(*listed->back());
    }
}

std::span<Norm *const> NormTarget::filledNorms() const
{
    if (!m_filledNorms) {
        std::ranges::remove_copy_if(m_norms, std::back_inserter(m_filledNorms.emplace()), &Norm::isBlank);
        std::ranges::sort(*m_filledNorms, {}, orderOfAdding);
    }
    return *m_filledNorms;
}

void NormTarget::attach(Norm &norm)
{
    if (norm.m_target)
        norm.m_target->detach(norm);
    norm.m_target = this;
    norm.m_product = &m_row;
    norm.m_productIdent = m_row.GetIdentNo();
    if (norm.list().isOfSemiProduct()) {
        const auto place = std::ranges::upper_bound(m_semiProductNorms, orderOfAdding(&norm), {}, orderOfAdding);
        m_semiProductNorms.insert(place, &norm);
    } else {
        m_norms.push_back(&norm);
    }
    m_filledNorms.reset();
}

void NormTarget::detach(Norm &norm)
{
    std::erase(m_norms, &norm);
    std::erase(m_semiProductNorms, &norm);
    m_filledNorms.reset();
    norm.m_target = nullptr;
    norm.m_product = nullptr;
}

void NormTarget::moveNormsTo(NormTarget &other)
{
    for (const std::vector<Norm *> &listed : {m_norms, m_semiProductNorms}) { // copies: attaching shortens the lists
        for (Norm *norm : listed) {
            if (const Norm *present = norm->list().find(other.m_row))
                norm->list().erase(*present);
            other.attach(*norm);
            norm->list().changed(0);
        }
    }
}

void NormTarget::rescaleNorms(double factor)
{
    if (!(factor > 0))
        return;
    for (const std::vector<Norm *> *listed : {&m_norms, &m_semiProductNorms}) {
        for (Norm *norm : *listed) {
            norm->m_remembered.reset();
            if (norm->list().entry() != Entry::Unit) {
                norm->openingNorm /= factor;
                continue;
            }
            for (int period = 1; period <= m_row.lastPeriod(); ++period)
                norm->SetValue(period, NormValue::Entered, norm->norm[period] / factor);
        }
    }
}
