#include "LaterStart.h"

#include "InvestFamily.h"
#include "InvestItems.h"
#include "NewFundsItem.h"

#include "model/names/AssetRows.h"
#include "model/rows/CopyPeriods.h"

using namespace Qt::StringLiterals;

namespace {

// One new asset of the former plan, and its copy in the plan that begins after period `start` of the former.
class AssetAtLaterStart {
public:
    AssetAtLaterStart(const TNewFundsItem &asset, TFamily &copies, int start) :
        m_asset(asset),
        m_copies(copies),
        m_investments(*copies.variant()->family(Family::Investments)),
        m_copy(static_cast<TFundsItem &>(*copies.FindItem(asset.id()))),
        m_start(start)
    {
    }

    void carry()
    {
        if (m_asset.isLand())
            carryPlot();
        else if (!m_asset.HasEcoFlag(AssetFlag::Tangible))
            carryIntangible();
        else if (isPast(m_asset.commissionPeriod()))
            becomeExisting(bookValue());
        else if (m_asset.GetGroupNo() == AssetOrigin::Planned)
            carryConstruction();
    }

private:
    bool isPast(int period) const { return period >= 1 && period <= m_start; }
    bool isPaidUp() const { return spent(m_start + 1, m_asset.lastPeriod()) == Fixed(); }
    Fixed spent(int from, int to) const
    {
        return m_asset.investment()->GetSum(InvestCode::Costs, from, to)
            + m_asset.investment()->GetSum(InvestCode::Customs, from, to);
    }
    BookValue bookValue() const
    {
        return {m_asset.GetData(m_start, AssetCode::Cost), m_asset.GetData(m_start, AssetCode::Wear)};
    }
    TCustomInvestItem &copiedInvestment() const
    {
        return static_cast<TCustomInvestItem &>(*m_investments.FindItem(m_asset.id()));
    }

    void carryPlot()
    {
        if (isPast(m_asset.landPeriod()) && isPaidUp())
            becomeExisting({spent(1, m_start), {}});
        else if (isPast(m_asset.landPeriod()))
            copiedInvestment().SetCommissionPeriod(1);
    }

    // It is put into operation as it is paid. Its rates fit both parts; entered amounts would not.
    void carryIntangible()
    {
        if (spent(1, m_start) == Fixed())
            return;
        if (isPaidUp())
            return becomeExisting(bookValue());
        m_copy.SetEcoFlags({AssetFlag::DepreciationEntered}, false);
        TFundsItem &part = addExisting(bookValue());
        nameAsEarlierPart(part);
        splitAmounts(part, {}, {});
        m_copy.store(0, TFundsItem::Cost, {});
        m_copy.store(0, TFundsItem::Wear, {});
    }

    void carryConstruction()
    {
        const auto &investment = static_cast<const TNewInvestItem &>(*m_asset.investment());
        const ConstructionInterest interest = constructionInterestOf(*m_asset.GetFamily());
        const Fixed unfinished = investment.costSoFar(m_start, interest);
        if (unfinished == Fixed())
            return;
        TFundsItem &part = addUnfinished(unfinished);
        if (isPaidUp())
            return removeCopy();
        nameAsEarlierPart(part);
        splitAmounts(part, unfinished, investment.GetData(m_asset.commissionPeriod(), InvestCode::Commissioned));
    }

    // The schedule of an asset of the start would write it off once more, so the amounts that remain stay as entered.
    TFundsItem &addExisting(BookValue book)
    {
        TFundsItem &row = addPart(TOldFundsItem::ClassName, AssetOrigin::Existing);
        row.setAutoWriteOff(false);
        row.store(0, TFundsItem::Cost, book.cost);
        row.store(0, TFundsItem::Wear, book.wear);
        return row;
    }

    void becomeExisting(BookValue book)
    {
        addExisting(book);
        removeCopy();
    }

    TFundsItem &addUnfinished(Fixed value)
    {
        TFundsItem &row = addPart(TNewFundsItem::ClassName, AssetOrigin::Unfinished);
        auto &investment = m_investments.addRow<TCustomInvestItem>(TOldInvestItem::ClassName,
            {.id = row.id(), .order = copiedInvestment().Order(), .flags = copiedInvestment().GetEcoFlags()});
        investment.SetData(0, InvestCode::Unfinished, value);
        investment.SetCommissionPeriod(copiedInvestment().enteredCommissionPeriod());
        return row;
    }

    TFundsItem &addPart(const char *className, AssetOrigin::Group origin)
    {
        ItemParams params;
        m_copy.AskParam(params);
        params.id = ItemId::of(origin, m_copy.GetIdentNo());
        while (m_copies.FindItem(*params.id)) // in old files an unfinished object has the number of its group
            ++params.id->ident;
        auto &row = m_copies.addRow<TFundsItem>(className, params);
        row.takeCharacteristics(m_copy);
        copyPeriods(m_copy, row);
        return row;
    }

    static void nameAsEarlierPart(TFundsItem &part) { part.SetName(part.GetName() + u" (до начала планирования)"_s); }

    // What is entered in money for the whole object falls to its two rows in proportion to their costs.
    void splitAmounts(TFundsItem &part, Fixed costOfPart, Fixed wholeCost)
    {
        constexpr int columns[] = {
            TFundsItem::Depreciation, TFundsItem::SaleProceeds, TFundsItem::SoldCost, TFundsItem::WriteOff};
        for (int column : columns) {
            for (int period = 1; period <= part.lastPeriod(); ++period) {
                const Fixed whole = m_copy.value(period, column), share = Fixed::muldiv(whole, costOfPart, wholeCost);
                part.store(period, column, share);
                m_copy.store(period, column, whole - share);
            }
        }
    }

    // With its investment and the suppliers, which it doesn't know yet.
    void removeCopy()
    {
        for (TVyrItem *row : m_investments.rows()) {
            if (row->id() == m_asset.id() || row->parentId() == m_asset.id())
                m_investments.Remove(*row);
        }
        m_copies.Remove(m_copy);
    }

    const TNewFundsItem &m_asset;
    TFamily &m_copies, &m_investments;
    TFundsItem &m_copy;
    const int m_start;
};

} // namespace

void carryAssetsToLaterStart(const TFamily &assets, TFamily &copies)
{
    const int start = laterStart(*assets.variant(), *copies.variant());
    if (start == 0)
        return;
    for (const TVyrItem *row : assets.rows()) {
        if (const auto *asset = dynamic_cast<const TNewFundsItem *>(row))
            AssetAtLaterStart(*asset, copies, start).carry();
    }
}
