#include "NormList.h"

#include "base/ListEdits.h"
#include "model/economy/revenue/ProductCode.h"
#include "model/names/Groups.h"
#include "model/names/RevenueRows.h"
#include "model/rows/CopyPeriods.h"

#include <algorithm>
#include <unordered_set>

namespace {

// Multiplies the value of each period by that period's factor.
template<class FactorOf> void scaleReals(PeriodReals &values, int lastPeriod, FactorOf factorOf)
{
    for (int period = 1; period <= lastPeriod && !values.isEmpty(); ++period)
        values.set(period, values[period] * factorOf(period), lastPeriod);
}

double reciprocalOrZero(double number) { return number != 0 ? 1 / number : 0; }

Fixed roundedTotal(double sum) { return Fixed::nearest(static_cast<long double>(sum) * Fixed::Scale); }

} // namespace

bool NormList::isForProducts() const { return m_resource.variant()->makesProducts(); }

int NormList::productFamily() const
{
    return m_resource.variant()->GetIsFact() ? Family::FactRevenue : Family::Revenue;
}

void NormList::changed(int period) const
{
    if (VariantContext *context = m_resource.variant())
        context->rowChanged(m_resource, period);
}

// What the numbers mean

void NormList::follow(Entry entry, bool inMoney)
{
    m_entry = entry;
    m_inMoney = inMoney;
}

void NormList::convertTo(Entry entry)
{
    const Entry before = std::exchange(m_entry, entry);
    if (entry == before)
        return;
    if (!isByNorms(entry)) {
        clear();
    } else if (!isByNorms(before)) {
        addAllProducts();
    } else {
        for (const auto &norm : m_norms) {
            if (!norm->m_product || norm->isBlank())
                continue;
            norm->m_remembered.reset();
            entry == Entry::Volume ? norm->convertToVolume() : norm->convertToUnit();
        }
    }
    changed(0);
}

void NormList::convertMeasure(bool inMoney, const std::function<double(int period)> &priceOf)
{
    if (inMoney == m_inMoney)
        return;
    const std::vector<double> use = addUpUse({1, m_resource.lastPeriod()});
    const auto factorOf = [&](int period) { // the price is that of the rounded use
        const double price = priceOf(period), exact = use[std::size_t(period)];
        const double rounded = double(roundedTotal(exact).toReal());
        return (inMoney ? price : reciprocalOrZero(price)) * (rounded != 0 ? rounded / exact : 1);
    };
    const bool hasSurcharge = m_resource.GetData(1, EcoCode::Sum) != m_resource.value(1, EcoColumn::Sum);
    std::vector<std::vector<double>> finished;
    for (const auto &norm : m_norms) {
        finished.push_back(norm->finishedInOtherMeasure(factorOf));
        if (inMoney && hasSurcharge)
            norm->keepOpening();
    }
    m_inMoney = inMoney;
    multiply(factorOf);
    for (std::size_t i = 0; i < finished.size(); ++i) {
        m_norms[i]->finish(finished[i]);
        if (!inMoney)
            m_norms[i]->estimateOpening();
    }
}

void NormList::rescale(double factor)
{
    if (factor > 0 && !m_inMoney)
        multiply([factor](int) { return factor; });
}

void NormList::multiply(const std::function<double(int period)> &factorOf)
{
    for (const auto &norm : m_norms) {
        norm->m_remembered.reset();
        scaleReals(norm->norm, m_resource.lastPeriod(), factorOf);
        scaleReals(norm->consumed, m_resource.lastPeriod(), factorOf);
        scaleReals(norm->workedOut, m_resource.lastPeriod(), factorOf);
        if (norm->openingInProgress)
            *norm->openingInProgress *= factorOf(0);
        norm->openingNorm *= factorOf(0);
    }
    changed(0);
}

// Its norms

Norm *NormList::find(const TVyrItem &product) const
{
    const auto *target = dynamic_cast<const NormTarget *>(&product);
    if (!target)
        return nullptr;
    const auto listed = isOfSemiProduct() ? target->semiProductNorms() : target->norms(); // the shorter way
    const auto found = std::find_if(listed.begin(), listed.end(), [this](const Norm *n) { return n->m_list == this; });
    return found == listed.end() ? nullptr : *found;
}

Norm &NormList::ensure(TVyrItem &product)
{
    if (Norm *present = find(product))
        return *present;
    auto *target = dynamic_cast<NormTarget *>(&product);
    if (!target)
        throw EDataObjError(QStringLiteral("Для статьи \"%1\" нормы не задаются").arg(product.GetName()));
    if (!target->canUse(*this)) {
        throw EDataObjError(
            QStringLiteral("Полуфабрикат \"%1\" не может расходоваться на \"%2\": он сам из него состоит")
                .arg(m_resource.GetName(), product.GetName()));
    }
    Norm &norm = *m_norms.emplace_back(std::make_unique<Norm>(*this, product.GetIdentNo()));
    link(norm, *target);
    changed(0);
    return norm;
}

void NormList::link(Norm &norm, NormTarget &target)
{
    m_volumeColumn = isForProducts() ? int(ProductColumn::Produced) : int(EcoColumn::Quantity);
    target.attach(norm);
}

void NormList::addAllProducts()
{
    if (const TVyrItem *total = m_resource.variant()->findRow(RevenueRow::Total.in(productFamily())))
        addProductsUnder(*total);
}

void NormList::addProductsUnder(const TVyrItem &group)
{
    for (TItemStub *branch : group.branches()) {
        auto &row = static_cast<TVyrItem &>(*branch);
        if (!row.branches().empty())
            addProductsUnder(row);
        else if (dynamic_cast<NormTarget *>(&row))
            ensure(row);
    }
}

void NormList::erase(const Norm &norm)
{
    std::erase_if(m_norms, [&norm](const auto &owned) { return owned.get() == &norm; });
}

void NormList::remove(const Norm &norm)
{
    erase(norm);
    changed(0);
}

void NormList::clear()
{
    if (!std::exchange(m_norms, {}).empty())
        changed(0);
}

void NormList::move(int from, int to)
{
    ListEdits::move(m_norms, from, to);
    changed(0);
}

void NormList::sortByName()
{
    std::stable_sort(m_norms.begin(), m_norms.end(),
        [](const auto &a, const auto &b) { return a->product().GetName() < b->product().GetName(); });
    changed(0);
}

void NormList::bind()
{
    std::unordered_set<int> idents(m_norms.size()); // a damaged file may name a product twice
    for (const auto &norm : m_norms) {
        if (!idents.insert(norm->productIdent()).second || norm->m_target)
            continue;
        TVyrItem *product = m_resource.variant()->findRow({productFamily(), RowGroup::Revenue, norm->m_productIdent});
        auto *target = dynamic_cast<NormTarget *>(product);
        if (target && product->GetIdentNo() == norm->m_productIdent)
            link(*norm, *target);
    }
    std::erase_if(m_norms, [](const auto &norm) { return !norm->m_target; });
}

void NormList::moveTo(NormList &other)
{
    other.clear();
    for (auto &norm : std::exchange(m_norms, {})) {
        norm->m_list = &other;
        if (norm->m_target)
            other.link(*norm, *norm->m_target);
        other.m_norms.push_back(std::move(norm));
    }
    changed(0);
    other.changed(0);
}

void NormList::copyTo(NormList &other) const
{
    const std::vector<SamePeriod> periods = samePeriods(m_resource, other.m_resource);
    const int last = other.m_resource.lastPeriod();
    // What is planned for one unit holds for all later periods, also for those that a longer plan adds.
    const bool goesOn = !m_resource.variant()->GetIsFact() && m_entry == Entry::Unit;
    const PeriodRange added = goesOn ? addedPeriods(m_resource, other.m_resource) : PeriodRange{1, 0};
    other.clear();
    for (const auto &norm : m_norms) {
        Norm &copy = *other.m_norms.emplace_back(std::make_unique<Norm>(other, norm->productIdent()));
        const bool hasSameStart = !periods.empty() && periods.front().source == 0 && periods.front().target == 0;
        if (hasSameStart && std::ranges::count(periods, norm->periodOfOpeningNorm(), &SamePeriod::source) == 0)
            copy.openingNorm = norm->normOfOpeningStock();
        // A later fact variant opens with the products of that day, an earlier one with those of the old start.
        const int opening = laterStart(*m_resource.variant(), *other.m_resource.variant());
        if (m_resource.variant()->GetIsFact() && isForProducts())
            copy.openWith({norm->stockUnitMoney[opening], norm->stockUnitQuantity[opening]});
        for (const auto [source, target] : periods) {
            if (target > 0) {
                copy.norm.set(target, norm->norm[source], last);
                copy.consumed.set(target, norm->consumed[source], last);
                if (target == 1)
                    copy.entersFirstConsumption =
                        source == 1 ? norm->entersFirstConsumption : norm->consumed[source] != 0;
            } else if (source == 0) {
                copy.openingInProgress = norm->openingInProgress;
                copy.keepsOpening = norm->keepsOpening;
            } else if (norm->HasWIP()) { // what stood in progress when the later plan begins
                copy.openingInProgress = m_inMoney ? norm->inProgressMoney[source] : norm->inProgressQuantity[source];
            }
        }
        for (int period : added)
            copy.norm.set(period, norm->norm[m_resource.lastPeriod()], last);
    }
}

// Evaluation

// Norm by norm, since the periods of each lie side by side in memory.
std::vector<double> NormList::addUpUse(PeriodRange periods) const
{
    std::vector<double> sums(std::size_t(periods.to + 1));
    for (const auto &norm : m_norms) {
        if (norm->isBlank())
            continue;
        const bool isInProgress = norm->HasWIP();
        for (int period : periods)
            sums[std::size_t(period)] += isInProgress ? norm->consumption()[period] : norm->forOutput(period);
    }
    return sums;
}

std::vector<Fixed> NormList::workOutUse(PeriodRange periods) const
{
    const std::vector<double> own = m_knownUse.empty() ? addUpUse(periods) : std::vector<double>();
    const std::span<const double> sums = m_knownUse.empty() ? std::span(own) : m_knownUse;
    std::vector<Fixed> use(std::size_t(periods.to + 1));
    for (int period : periods)
        use[std::size_t(period)] = roundedTotal(sums[std::size_t(period)]);
    return use;
}

void NormList::valueAt(int period, Fixed price) { valueAt(period, double(price.raw()) / Fixed::Scale); }

void NormList::valueAt(int period, double exactPrice) { m_prices.set(period, exactPrice, m_resource.lastPeriod()); }

Fixed NormList::total(int period, int code) const
{
    double sum = 0;
    for (const auto &norm : m_norms)
        sum += norm->GetValue(period, code);
    return roundedTotal(sum);
}
