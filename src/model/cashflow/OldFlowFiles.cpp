#include "FactInputFlowFamily.h"

#include <map>

// Cash-flow reports of files before format version 32.
// Before 16 the rows had numbers of their own. Before 31 there was one edition, whose rows held their amounts
// themselves. Version 31 had a first draft of the form of 2011.

namespace {

constexpr int EarlyInflows = 16, EarlyOutflows = 32, EarlyBalances = 48; // groups

struct EarlyRow {
    int ident; // today
    int group, oldIdent;
    int otherwise = -1; // the row of the whole, where the file has not split it by budgets
};

constexpr EarlyRow earlyRows[] = {{300, EarlyInflows, 1}, {2300, EarlyInflows, 2}, {2100, EarlyInflows, 3},
    {3800, EarlyInflows, 4}, {3601, EarlyInflows, 51}, {3602, EarlyInflows, 52}, {3603, EarlyInflows, 53},
    {3610, EarlyInflows, 54, 5}, {3600, EarlyInflows, 5}, {500, EarlyInflows, 6}, {1051, EarlyInflows, 71, 7},
    {1052, EarlyInflows, 72}, {1053, EarlyInflows, 73}, {1050, EarlyInflows, 7}, {1100, EarlyInflows, 8},
    {3701, EarlyInflows, 56, 55}, {3702, EarlyInflows, 57}, {3703, EarlyInflows, 58}, {3700, EarlyInflows, 55},
    {1500, EarlyOutflows, 12}, {2900, EarlyOutflows, 13}, {1600, EarlyOutflows, 14}, {1851, EarlyOutflows, 151, 15},
    {1852, EarlyOutflows, 152}, {1853, EarlyOutflows, 153}, {1850, EarlyOutflows, 15}, {3000, EarlyOutflows, 17},
    {3901, EarlyOutflows, 181}, {3902, EarlyOutflows, 182}, {3903, EarlyOutflows, 183}, {3910, EarlyOutflows, 184, 18},
    {3900, EarlyOutflows, 18}, {1711, EarlyOutflows, 191}, {1712, EarlyOutflows, 192}, {1713, EarlyOutflows, 193},
    {1720, EarlyOutflows, 194, 19}, {1710, EarlyOutflows, 19}, {1550, EarlyOutflows, 20},
    {1801, EarlyOutflows, 231, 23}, {1802, EarlyOutflows, 232}, {1803, EarlyOutflows, 233}, {1800, EarlyOutflows, 23},
    {1900, EarlyOutflows, 26}, {1730, EarlyOutflows, 270}, {1731, EarlyOutflows, 271}, {1732, EarlyOutflows, 272},
    {1733, EarlyOutflows, 273}, {1740, EarlyOutflows, 274}, {1750, EarlyOutflows, 275}, {1751, EarlyOutflows, 276},
    {1752, EarlyOutflows, 277}, {1753, EarlyOutflows, 278}, {FlowLine::Closing, EarlyBalances, 0}};

void copyOldColumn(const TVyrItem &source, TVyrItem &target, int column)
{
    for (int period = 0; period <= source.lastPeriod(); ++period)
        target.store(period, column, source.value(period, column));
}

// The earliest files bring no totals, and amounts for rows that the form hides.
void completeEarlyTotals(TCustomFactFlowItem &row)
{
    for (TVyrItem *branch : row.branches())
        completeEarlyTotals(static_cast<TCustomFactFlowItem &>(*branch));
    const TDataFactFlowItem *data = row.LinkHost();
    for (int period = 0; data && period <= row.lastPeriod(); ++period) {
        if (data->value(period, FlowCode::Reported) != Fixed())
            row.SetDeleted(false);
        else
            row.put(period, FlowCode::Reported, row.workedOut(period, FlowCode::Reported));
    }
}

// An activity used to hold its inflows and outflows directly.
int splitParent(int parent, bool isOutflow)
{
    using namespace FlowLine;
    switch (parent) {
    case OperatingFlow: return isOutflow ? OperatingOutflows : OperatingInflows;
    case InvestingFlow: return isOutflow ? InvestingOutflows : InvestingInflows;
    case FinancingFlow: return isOutflow ? FinancingOutflows : FinancingInflows;
    default: return parent;
    }
}

TCustomFactFlowItem &lineOfForm2003(const TFactInputFlowFamily &report, int ident)
{
    return static_cast<TCustomFactFlowItem &>(requireRow(report, {Family::CashFlow, FlowEdition::Form2003, ident}));
}

// The amounts of one period and column.
struct FlowAmounts {
    TFactInputFlowFamily &report;
    int period, column;

    Fixed operator()(int ident) const { return report.amount(ident, period, column); }
    void set(int ident, Fixed amount) const
    {
        if (TDataFactFlowItem *data = report.dataRow(ident))
            data->store(period, column, amount);
    }
    void add(int ident, Fixed amount) const { set(ident, (*this)(ident) + amount); }
    void subtract(int ident, Fixed amount) const { set(ident, (*this)(ident)-amount); }
    void showIfFilled(int ident) const
    {
        if (TCustomFactFlowItem *row = report.line(FlowEdition::Form2011, ident); row && (*this)(ident) != Fixed())
            row->SetEcoFlags({FlowFlag::Deleted, FlowFlag::Hidden}, false);
    }
};

} // namespace

void TFactInputFlowFamily::ConvertEarlyFlowData(TagReader &reader)
{
    std::multimap<ItemId, TCustomFactFlowItem *> stored;
    while (!reader.EndOfList()) {
        reader.ReadString(); // whatever its class was
        TCustomFactFlowItem &row = loadStoredLine(QLatin1String(TCustomFactFlowItem::OldClass), reader);
        stored.emplace(row.id(), &row);
        row.setId({});
    }
    for (const EarlyRow &early : earlyRows) {
        auto found = stored.find(ItemId::of(early.group, early.oldIdent));
        if (found == stored.end())
            found = stored.find(ItemId::of(early.group, early.otherwise));
        if (found != stored.end())
            copyOldColumn(*found->second, ensureData(early.ident), FlowCode::Reported);
    }
    for (const auto &entry : stored)
        Remove(*entry.second);
    for (int period = 1; period <= variant()->periods().lastIndex(); ++period)
        ensureData(FlowLine::Opening)
            .store(period, FlowCode::Reported, amount(FlowLine::Closing, period - 1, FlowCode::Reported));
    if (TCustomFactFlowItem *netFlow = line(FlowEdition::Form2003, FlowLine::NetFlow))
        completeEarlyTotals(*netFlow);
}

void TFactInputFlowFamily::loadOldLine(const QString &storedClass, TagReader &reader)
{
    if (storedClass == u"TOneDataItem") { // of the analysis form, which stood in the same family
        TVyrObject &passing = CreateObjectByClassName(storedClass);
        passing.LoadFromStream(reader);
        return Remove(passing);
    }
    TCustomFactFlowItem &stored = loadStoredLine(QLatin1String(TCustomFactFlowItem::OldClass), reader);
    ItemParams params;
    stored.AskParam(params);
    const ItemId id = ItemId::of(FlowEdition::Form2003, stored.GetIdentNo());
    params.parent = ItemId::of(FlowEdition::Form2003, splitParent(stored.parentId().ident, stored.isOutflow()));
    params.id = ItemId();
    stored.setId({});

    auto &row = addRow<TCustomFactFlowItem>(TCustomFactFlowItem::EnteredClass, params);
    mergeLine(row, id);
    if (TDataFactFlowItem *data = line(id.group, id.ident)->LinkHost()) {
        for (int column : FlowCode::columns)
            copyOldColumn(stored, *data, column);
    }
    Remove(stored);
}

// Files with one edition had no headings.
void TFactInputFlowFamily::placeHeadings()
{
    using namespace FlowLine;
    const auto old = [this](int ident) -> TCustomFactFlowItem & { return lineOfForm2003(*this, ident); };
    old(Opening).setOrder(0);
    old(OperatingHeading).setOrder(1);
    old(InvestingHeading).setOrder(old(InvestingFlow).Order() - 1);
    old(FinancingHeading).setOrder(old(FinancingFlow).Order() - 1);
    old(Root).sortBranches();
    old(NetFlow).sortBranches();
}

void TFactInputFlowFamily::RequestEditionConversion(int edition)
{
    if (m_pendingEdition == 0 || edition < m_pendingEdition)
        m_pendingEdition = edition;
}

// The last edition has no next one: it is its draft that gets converted.
void TFactInputFlowFamily::convertEdition(int edition)
{
    using namespace FlowLine;
    const PeriodRange newForm = GetEditionPeriods(FlowEdition::Form2011);
    if (edition == FlowEdition::Form2011) {
        RepairEdition35Data(newForm);
        liftUserRows(newForm);
        return freeLines([](const TCustomFactFlowItem &row) {
            return row.GetGroupNo() == FlowEdition::Form2011 && row.IsDeleted() && row.HasEcoFlag(FlowFlag::Official);
        });
    }
    if (NextEditionCode(edition) != FlowEdition::Form2011 || !line(FlowEdition::Form2003, Root))
        return;
    if (isFromBefore(FlowVersion::Editions))
        placeHeadings();
    for (int ident :
        {OperatingInflows, OperatingOutflows, InvestingInflows, InvestingOutflows, FinancingInflows, FinancingOutflows})
        lineOfForm2003(*this, ident).SumChildren(newForm);
    copyUserRowsToLaterEditions();
    MoveDataToEdition35(newForm);
    if (GetFormEdition(1) == FlowEdition::Form2011)
        freeLines([](const TCustomFactFlowItem &row) { return row.GetGroupNo() == FlowEdition::Form2003; });
}

// Every step is a sum or a difference, so it holds for amounts since the start of the year too.
void TFactInputFlowFamily::MoveDataToEdition35(PeriodRange periods)
{
    using namespace FlowLine;
    for (int period : periods) {
        for (int column : FlowCode::columns) {
            const FlowAmounts at{*this, period, column};
            at.subtract(FromCustomers, at(TaxesFromCustomers));
            at.add(OtherIncome, at(TaxesFromCustomers) + at(BudgetFunding) - at(Rent));
            at.showIfFilled(TaxesFromCustomers);
            at.showIfFilled(OtherReceipts);
            at.add(ToSuppliers, at(AdvancesPaid));

            // Payments to the owners go from the operating to the financing activity; the interest stays.
            const Fixed toOwners = at(OperatingDividends) + at(PaidFromProfit);
            at.set(InterestPaid, at(DividendsAndInterest) - toOwners);
            at.set(FinancingDividends, toOwners);
            at.subtract(OperatingOutflows, toOwners);
            at.add(OperatingFlow, toOwners);
            at.add(FinancingOutflows, toOwners);
            at.subtract(FinancingFlow, toOwners);

            at.add(DividendsReceived, at(InterestReceived));
            at.add(AssetsBought, at(Construction));
            at.add(SecuritiesBought, at(SubsidiariesBought));
            at.set(OtherFinancingPayments, at(LeasesRepaid));
            at.set(LeasesRepaid, {});
        }
    }
}

void TFactInputFlowFamily::RepairEdition35Data(PeriodRange periods)
{
    using namespace FlowLine;
    for (int period : periods) {
        for (int column : FlowCode::columns) {
            const FlowAmounts at{*this, period, column};
            at.add(OtherIncome, at(BudgetFunding));
            for (int ident : {BudgetFunding, TaxesFromCustomers, OtherReceipts})
                at.showIfFilled(ident);
            at.add(SecuritiesBought, at(SubsidiariesBought));
            at.subtract(OtherInvestments, at(SubsidiariesBought) + at(LoansGranted));
            at.set(SharesIssued, at(OwnersDeposits));
            at.set(OwnersDeposits, {});
        }
    }
}

// Version 31 put a user's row of a group below that group's "other" in the later edition.
void TFactInputFlowFamily::liftUserRows(PeriodRange periods)
{
    for (const TCustomFactFlowItem *row : lines()) {
        if (row->IsStandard() || !row->parent() || !row->parent()->HasEcoFlag(FlowFlag::Group))
            continue;
        for (TCustomFactFlowItem *later : laterLines(*row)) {
            TCustomFactFlowItem *other = later->parentLine(), *group = other ? other->parentLine() : nullptr;
            if (!group || other->HasEcoFlag(FlowFlag::Group))
                continue;
            later->SetParent(group);
            group->keepOtherLast();
            for (int period : periods) {
                for (int column : FlowCode::columns)
                    FlowAmounts{*this, period, column}.subtract(other->GetIdentNo(), later->GetData(period, column));
            }
        }
    }
    Reorder();
}

// With the rows below them.
void TFactInputFlowFamily::freeLines(const std::function<bool(const TCustomFactFlowItem &)> &goes)
{
    std::vector<TCustomFactFlowItem *> leaving;
    for (TCustomFactFlowItem *row : lines()) {
        if (goes(*row) || std::ranges::count(leaving, row->parentLine()) > 0)
            leaving.push_back(row);
    }
    for (TCustomFactFlowItem *row : leaving)
        Remove(*row);
    dropUnusedData();
}

void TFactInputFlowFamily::RemoveMarkedRows()
{
    const auto isMarked = [](const TVyrItem *data) { return data && data->HasEcoFlag(FlowFlag::Hidden); };
    freeLines([&](const TCustomFactFlowItem &row) {
        return isMarked(row.LinkHost()) || (row.IsDeleted() && row.HasEcoFlag(FlowFlag::Hidden));
    });
    for (TVyrItem *row : rows()) {
        if (row->GetGroupNo() == FlowEdition::Data && isMarked(row))
            Remove(*row);
    }
}
