#include "NormList.h"

#include "model/names/Groups.h"

#include <bit>
#include <cmath>
#include <cstring>

// In files a list of norms is an object with children, and each norm one of three classes.

namespace {

constexpr char ServiceNormClass[] = "TDependentItem", ProductNormClass[] = "TProductSlaveItem",
               SemiProductNormClass[] = "TSemiProductLinkItem";

// The blocks of a product's norm, each with the periods from 1 on; a service's norm has the first alone.
// The spare one begins with the opening work in progress, marked if it was entered. The norm of the opening stock
// follows; its mark says that the consumption of period 1 was not entered, but worked out. A fact variant has neither,
// and holds there what one unit of its opening stock took: the money and the quantity. A variant of one period has no
// cell for the second number: it stands, marked, in place of the money passed on, which is found anew after opening.
// A norm and a consumption are the entered ones, where there are any, even if others were worked out: those are found
// anew too. A consumption of 0 that was entered for period 1 is marked.
enum NormBlock : std::size_t { EnteredBlock, PassedBlock, ConsumedBlock, SpareBlock, NormBlockCount };

constexpr int ListFlagDropped = 8, NormsBecameReal = 22, NormBlocksAdded = 25; // format versions

std::size_t storedNormPeriods(const TVyrItem &resource)
{
    return resource.variant()->GetIsCreateNewProject() ? 0 : std::size_t(std::max(resource.lastPeriod(), 0));
}

// A minus sign is a mark, which a zero can bear too.
double withMark(double number) { return -std::fabs(number); }
bool hasMark(double cell) { return std::signbit(cell); }

// By its bytes, as a zero may be marked.
bool isAllZero(std::span<const double> cells)
{
    return std::bit_cast<std::uint64_t>(cells.front()) == 0
        && std::memcmp(cells.data(), cells.data() + 1, cells.size_bytes() - sizeof(double)) == 0;
}

// Most norms of a large plan are blank, yet take their whole room in the file. `cells` is a buffer for all of them.
void readNormValues(TagReader &reader, Norm &norm, std::size_t blocks, std::vector<double> &cells)
{
    const std::size_t periods = storedNormPeriods(norm.resource());
    if (periods == 0)
        return;
    cells.resize(periods * blocks);
    reader.readRaw(cells.data(), cells.size() * sizeof(double));
    if (isAllZero(cells))
        return;
    const bool isFixedPoint = norm.resource().isFromBefore(NormsBecameReal);
    for (double &cell : cells) {
        if (isFixedPoint)
            cell = double(Fixed::fromRaw(std::bit_cast<std::int64_t>(cell)).toReal());
        else if (!std::isfinite(cell))
            cell = 0;
    }
    const auto take = [&](NormBlock block, PeriodReals &values) {
        for (std::size_t i = 0; i < periods && block < blocks; ++i)
            values.set(int(i) + 1, cells[block * periods + i], int(periods));
    };
    take(EnteredBlock, norm.norm);
    take(PassedBlock, norm.passed);
    take(ConsumedBlock, norm.consumed);
    if (ConsumedBlock < blocks) {
        const double firstConsumed = cells[ConsumedBlock * periods];
        norm.entersFirstConsumption = firstConsumed != 0 || hasMark(firstConsumed);
    }
    if (SpareBlock >= blocks)
        return;
    const double first = cells[SpareBlock * periods];
    double second = periods > 1 ? cells[SpareBlock * periods + 1] : 0;
    if (periods == 1 && hasMark(norm.passed[1])) {
        second = norm.passed[1] != 0 ? std::fabs(norm.passed[1]) : withMark(0);
        norm.passed.clear();
    }
    if (norm.resource().variant()->GetIsFact()) {
        norm.openWith({first, second});
        return;
    }
    if (hasMark(first))
        norm.openingInProgress = std::fabs(first);
    norm.openingNorm = std::fabs(second);
    if (hasMark(second))
        norm.entersFirstConsumption = false;
}

void writeNormValues(TagWriter &writer, const Norm &norm, std::size_t blocks)
{
    const std::size_t periods = storedNormPeriods(norm.resource());
    if (periods == 0)
        return;
    std::vector<double> cells(periods * NormBlockCount);
    const auto give = [&](NormBlock block, const PeriodReals &entered, const PeriodReals &shown) {
        for (std::size_t i = 0; i < periods && !(entered.isEmpty() && shown.isEmpty()); ++i) {
            const int period = int(i) + 1;
            cells[block * periods + i] = entered[period] != 0 ? entered[period] : shown[period];
        }
    };
    give(EnteredBlock, norm.norm, norm.norms());
    give(PassedBlock, norm.passed, norm.passed);
    give(ConsumedBlock, norm.consumed, norm.consumption());
    double &firstConsumed = cells[ConsumedBlock * periods];
    if (norm.entersFirstConsumption && norm.consumed[1] == 0)
        firstConsumed = withMark(0);
    const bool isFact = norm.resource().variant()->GetIsFact();
    if (isFact)
        cells[SpareBlock * periods] = norm.stockUnitMoney[0];
    else if (norm.openingInProgress)
        cells[SpareBlock * periods] = withMark(*norm.openingInProgress);
    const bool wasWorkedOut = !isFact && !norm.entersFirstConsumption && firstConsumed != 0;
    const double ofOpeningStock = isFact ? norm.stockUnitQuantity[0] : norm.openingNorm;
    const double second = wasWorkedOut ? withMark(ofOpeningStock) : ofOpeningStock;
    if (periods > 1)
        cells[SpareBlock * periods + 1] = second;
    else
        cells[PassedBlock] = second != 0 || wasWorkedOut ? withMark(second) : std::max(cells[PassedBlock], 0.0);
    writer.writeRaw(cells.data(), periods * blocks * sizeof(double));
}

} // namespace

void NormList::load(TagReader &reader)
{
    m_norms.clear();
    reader.ReadInteger(); // duplicates, order and ownership follow from the class
    reader.ReadBoolean();
    reader.ReadBoolean();
    if (m_resource.isFromBefore(ListFlagDropped))
        reader.ReadBoolean();
    if (reader.ReadInteger() <= 0)
        return;
    reader.ReadListBegin();
    const std::size_t blocks = m_resource.isFromBefore(NormBlocksAdded) ? 1 : std::size_t(NormBlockCount);
    std::vector<double> cells;
    while (!reader.EndOfList()) {
        const QString name = reader.ReadString();
        const bool ofService = name == QLatin1StringView(ServiceNormClass);
        if (!ofService && name != QLatin1StringView(ProductNormClass)
            && name != QLatin1StringView(SemiProductNormClass))
            throw EReadError();
        reader.ReadInteger(); // family and group of the product follow from the variant
        reader.ReadInteger();
        Norm &norm = *m_norms.emplace_back(std::make_unique<Norm>(*this, reader.ReadInteger()));
        readNormValues(reader, norm, ofService ? 1 : blocks, cells);
    }
    reader.ReadListEnd();
}

void NormList::save(TagWriter &writer) const
{
    writer.WriteInteger(0); // no rule for duplicates
    writer.WriteBoolean(false); // not kept sorted
    writer.WriteBoolean(true); // owns its children
    writer.WriteInteger(size());
    if (empty())
        return;
    const bool ofProducts = isForProducts();
    writer.WriteListBegin();
    for (const auto &norm : m_norms) {
        writer.WriteString(isOfSemiProduct() ? SemiProductNormClass : ofProducts ? ProductNormClass : ServiceNormClass);
        for (int number : {productFamily(), int(RowGroup::Revenue), norm->productIdent()})
            writer.WriteInteger(number);
        writeNormValues(writer, *norm, ofProducts ? std::size_t(NormBlockCount) : 1);
    }
    writer.WriteListEnd();
}
