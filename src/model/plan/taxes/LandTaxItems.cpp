#include "LandTaxItems.h"

#include "AssetTaxes.h"

#include "model/economy/CalendarPoints.h"
#include "model/economy/RowSeries.h"
#include "model/families/Family.h"
#include "model/names/AssetRows.h"
#include "model/plan/assets/FundsItem.h"

namespace {

constexpr ValueColumn cadastralColumn = {
    .code = TaxCode::CadastralValue, .column = EcoColumn::Quantity, .money = Money::Variant, .firstPeriod = 0};

constexpr auto landTotalColumns = withColumns(taxColumns, {cadastralColumn});
constexpr auto plotTaxColumns = withColumns(std::array{cadastralColumn}, {ecoColumns[0], ecoColumns[1], ecoColumns[3]});

constexpr RowClass landTaxClasses[] = {
    {TLandTaxItem::ClassName, makeRow<TLandTaxItem>, landTotalColumns, storedTaxColumns},
    {TOneLandTaxItem::ClassName, makeRow<TOneLandTaxItem>, plotTaxColumns},
};

} // namespace

void registerLandTaxItems() { registerRows(landTaxClasses); }

// The base is shown beside the tax, so only where a quarter closes.
Fixed TLandTaxItem::GetData(int period, int code) const
{
    if (code == TaxCode::Base && !closesQuarter(variant()->periods().GetDate(period)))
        return {};
    return TTaxesItem::GetData(period, code);
}

void TLandTaxItem::SetData(int period, int code, Fixed value)
{
    const Fixed before = GetCValue(period);
    TTaxesItem::SetData(period, code, value);
    if (GetCValue(period) == before || !variant()->followsEdits())
        return;
    for (TVyrItem *plot : branches()) {
        if (plot->GetData(period, TaxCode::Rate) == before)
            plot->SetData(period, TaxCode::Rate, GetCValue(period));
    }
}

const TVyrItem *TOneLandTaxItem::plot() const { return variant()->findRow(id().in(Family::FixedAssets)); }

QString TOneLandTaxItem::GetName() const
{
    const TVyrItem *asset = plot();
    return asset ? asset->GetName() : QString();
}

void TOneLandTaxItem::Init()
{
    TVyrItem &total = requireRow(*this, TaxRow::LandTax);
    total.SetDeleted(false);
    SetParent(&total);
    if (HasEcoFlag(EcoFlag::Tax))
        return;
    AssignEcoFlags({EcoFlag::Permanent, EcoFlag::Tax, AssetFlag::Land});
    for (int period = 1; period <= lastPeriod(); ++period)
        SetCValue(period, total.GetData(period, TaxCode::Rate));
}

void TOneLandTaxItem::evaluate(PeriodRange periods)
{
    const std::vector<Fixed> tax = landTax(variant()->periods(),
        {.cadastralValues = allPeriods(*this, TaxCode::CadastralValue),
            .rates = allPeriods(*this, TaxCode::Rate),
            .ownedBeforeStart = GetGroupNo() == AssetOrigin::Existing});
    for (int period : periods)
        SetSValue(period, tax[std::size_t(period)]);
}

void TOneLandTaxItem::SetData(int period, int code, Fixed value)
{
    if (code != TaxCode::Base)
        return TCustomEcoItem::SetData(period, code, value);
    int held = period;
    SetNValue(held, value);
    while (held < lastPeriod() && !closesYear(variant()->periods().GetDate(held)))
        SetNValue(++held, value);
}

bool TOneLandTaxItem::isOwnedIn(int period) const
{
    if (GetGroupNo() != AssetOrigin::Planned)
        return true;
    const auto *land = dynamic_cast<const TFundsItem *>(plot());
    return land && land->isLand() && land->landPeriod() > 0 && land->landPeriod() <= period;
}

// A cadastral value changes on 1 January only. The first one is a characteristic of the plot.
bool TOneLandTaxItem::CanStoreValue(int period, int code) const
{
    if (code == TaxCode::Sum || period < 1 || !TCustomEcoItem::CanStoreValue(period, code))
        return false;
    return code != TaxCode::Base
        || (period > 1 && isOwnedIn(period) && closesYear(variant()->periods().GetDate(period - 1)));
}

// Cadastral values are told apart by the years that they end. The first one is a characteristic of the plot, which
// keeps it in period 0 while it isn't owned yet.
bool TOneLandTaxItem::isTyped(int period, int column) const
{
    if (column != EcoColumn::Quantity)
        return TCustomEcoItem::isTyped(period, column);
    const TDateManager &periods = variant()->periods();
    const auto endsYear = [&](int index) { return index == lastPeriod() || closesYear(periods.GetDate(index)); };
    if (period == 0 || value(period, column) == Fixed() || !endsYear(period))
        return false;
    int yearBefore = period - 1;
    while (yearBefore > 0 && !endsYear(yearBefore))
        --yearBefore;
    const Fixed before = value(value(yearBefore, column) != Fixed() ? yearBefore : 0, column);
    return before != Fixed() && value(period, column) != before;
}
