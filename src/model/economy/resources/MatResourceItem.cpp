#include "MatResourceItem.h"

#include "base/text/ItemFlags.h"

bool TCustomMatResItem::NormsInMoney() const
{
    return hasOwnSettings() || !parent() ? (m_options & MaterialOption::InMoney) != 0
                                         : TMaterialExpensesItem::NormsInMoney();
}

void TCustomMatResItem::keepInMoney(bool inMoney)
{
    m_options = inMoney ? m_options | MaterialOption::InMoney : m_options & ~MaterialOption::InMoney;
}

void TCustomMatResItem::SetNormsInMoney(bool inMoney)
{
    keepInMoney(inMoney);
    if (!isLive() || inMoney == m_norms.inMoney())
        return;
    for (TVyrItem *branch : branches()) {
        if (auto *row = dynamic_cast<TExpensesItem *>(branch))
            row->SetNormsInMoney(inMoney);
    }
    if (!inMoney && branches().empty())
        SetEcoFlags({EcoFlag::CommonUnit}, true);
    convertNorms(inMoney);
}

std::uint32_t TCustomMatResItem::GetOptions() const
{
    return (m_options & ~MaterialOption::InMoney) | (NormsInMoney() ? MaterialOption::InMoney : 0);
}

void TCustomMatResItem::SetOptions(std::uint32_t options)
{
    if (std::exchange(m_options, options) != options)
        reshaped();
    if (hasOwnSettings())
        SetNormsInMoney((options & MaterialOption::InMoney) != 0);
}

bool TCustomMatResItem::SetOption(std::uint32_t option, bool on)
{
    const std::uint32_t before = GetOptions();
    SetOptions(on ? before | option : before & ~option);
    return (before & option) != 0;
}

void TCustomMatResItem::keepSettings()
{
    TMaterialExpensesItem::keepSettings();
    keepInMoney(m_norms.inMoney());
}

void TCustomMatResItem::takeParentSettings()
{
    SetNormsInMoney(NormsInMoney());
    TMaterialExpensesItem::takeParentSettings();
}

bool TCustomMatResItem::IsRestCalculated() const
{
    return !variant()->GetIsFact() || variant()->hasOption(Option::CalculatedMaterialStocks);
}

void TCustomMatResItem::evaluate(PeriodRange periods)
{
    if (IsDeleted())
        return;
    settleNorms();
    const bool isGroup = sumsRows();
    if (periods.from == 0)
        put(0, MaterialColumn::BoughtPrice, isGroup ? Fixed() : TCustomMatExpensesItem::GetRestPriceValue(0));
    if (isGroup) {
        DeleteProblems(periods); // from the time when it was a leaf
        return TMaterialExpensesItem::evaluate(periods);
    }
    evaluateLeaf({std::max(periods.from, 1), periods.to});
    m_norms.valueAt(0, openingPrice()); // of work in progress
}

// The price of a stock is not kept: typing one values the quantity.
void TCustomMatResItem::SetData(int period, int code, Fixed value)
{
    if (code != Material::StockPrice)
        TMaterialExpensesItem::SetData(period, code, value);
    else if (!NormsInMoney())
        SetData(period, Material::StockSum, value * ofCode(period, Material::StockQuantity));
}

bool TCustomMatResItem::CanStoreValue(int period, int code) const
{
    if (NormsInMoney() && GetValueKind(code) == Kind::Price)
        return false;
    if (NormsInMoney() && goesByNorms() && (code == EcoCode::Sum || code == Material::UsedSum))
        return false;
    return TMaterialExpensesItem::CanStoreValue(period, code == Material::StockPrice ? Material::StockSum : code);
}

bool TCustomMatResItem::CanInsertChild() const
{
    constexpr int MostLevelsInGroup = 5;
    int levels = 0;
    for (const TVyrItem *row = this; row && !row->HasEcoFlag(EcoFlag::Group); row = row->parent())
        ++levels;
    return levels < MostLevelsInGroup;
}

// Quantities never give way, and where money alone counts, they never change a sum.
Role TCustomMatResItem::computedAfter(Role) const
{
    return !NormsInMoney() && activeFactor() == Role::Sum ? Role::Sum : Role::Price;
}

void TCustomMatResItem::stored(int period, int column)
{
    using namespace MaterialColumn;
    if (period > 0 && column >= BoughtSum && column <= BoughtPrice)
        followTriple(period, {BoughtSum, BoughtQuantity, BoughtPrice}, column, computedAfter(Role::Other), true);
    else
        TMaterialExpensesItem::stored(period, column);
}

// The last row of a group gives its options back to it. The group has kept a VAT rate of its own.
void TCustomMatResItem::handOver(TCustomEcoItem &heir)
{
    if (&heir == parent())
        heir.SetOptions((GetOptions() & ~MaterialOption::InMoney) | (heir.GetOptions() & MaterialOption::InMoney));
    TMaterialExpensesItem::handOver(heir);
}

void TCustomMatResItem::SaveHeadToStream(TagWriter &writer) const
{
    TMaterialExpensesItem::SaveHeadToStream(writer);
    writer.WriteString(ItemFlagsToLetters(m_options));
    writer.WriteInteger(GetUnitCode());
}

void TCustomMatResItem::LoadHeadFromStream(TagReader &reader)
{
    constexpr int FactOptionsAdded = 5, UnitAdded = 8; // that one version has the code text here
    TMaterialExpensesItem::LoadHeadFromStream(reader);
    if (!isFromBefore(FactOptionsAdded) || !variant()->GetIsFact())
        m_options = LettersToItemFlags(reader.ReadString());
    if (fileVersion() == UnitAdded)
        SetCode(reader.ReadString());
    if (!isFromBefore(UnitAdded))
        loadUnit(reader);
}
