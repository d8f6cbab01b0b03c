#pragma once

#include "GlbFactInpFlowFamily.h"
#include "InputFlowItems.h"

#include "model/rows/DeletedData.h"
#include "model/statements/ReportYears.h"
#include "model/variant/Messages.h"

// The cash-flow report of a fact variant: a data row for each quantity, and a tree of lines for each edition of the
// form that holds in one of its periods. Its rows stand as soon as it has joined the variant.
class TFactInputFlowFamily final : public TTreeFamily, public CommandTarget {
public:
    static constexpr const char *ClassName = "TFactInputFlowFamily";

    TFactInputFlowFamily() : TTreeFamily(Family::CashFlow) { }
    const char *className() const override { return ClassName; }

    // Editions and periods
    int GetFormEdition(int period) const; // a FlowEdition; 0 before the first
    PeriodRange GetEditionPeriods(int edition) const; // empty when it holds in none; period 0 even if it is hidden
    bool IsEditionInUse(int edition) const;
    int NextEditionCode(int edition) const; // -1: there is none
    int GetFirstEvaluatedPeriod() const; // behind the last when the variant ends before the first edition
    bool startsYear(int period) const { return ::startsYear(*variant(), period); }
    int firstOfYear(int period) const;
    int openingPeriod(int period) const; // the one that holds the opening balance of its report

    // Rows; null when there is none
    TVyrItem *FindItem(ItemId id) const override;
    TDataFactFlowItem *dataRow(int ident) const;
    TCustomFactFlowItem *line(int edition, int ident) const;
    TCustomFactFlowItem *lineAt(int period, int ident) const { return line(GetFormEdition(period), ident); }
    TCustomFactFlowItem *GetEditionRoot(int period) const { return lineAt(period, FlowLine::Root); }
    TCustomFactFlowItem *GetFlowRootRow(int period) const { return lineAt(period, FlowLine::NetFlow); }
    TCustomFactFlowItem *FindRowByCode(int edition, int code) const;
    std::vector<TCustomFactFlowItem *> lines() const; // of all editions, each before those below it
    std::vector<TCustomFactFlowItem *> laterLines(const TCustomFactFlowItem &row) const; // of the same quantity

    // Amounts
    Fixed amount(int ident, int period, int column) const;
    bool changesCash(int period, int column) const; // by flows or exchange differences
    bool isReported(int period, int column) const; // not by its opening balance alone
    bool isBlank(int period, int column) const; // without an opening balance too
    int lastFilledBefore(int period, int column) const; // the last one that isn't blank; else one before the first
    bool goesOn(int period, int column) const; // its opening balance is that of an earlier report
    // The cash with which these periods open: periods that nobody has filled in say nothing of it.
    Fixed openingOf(PeriodRange periods, int column) const;
    // A period opens with what the last report has closed with, or with the opening balance of a report that is still
    // to be filled in. In the form of 2003 the exchange differences come on top.
    Fixed expectedOpening(int period, int column) const;
    // Opening balance and net flow; the form of 2011 adds the exchange differences.
    Fixed expectedClosing(int period, int column) const;
    bool IsColumnFilled(int period, int column) const; // some line holds a flow
    bool hasFlows(int period, int column) const; // the same of the quantities, whether or not a form lists them
    bool HasItemThat(int period) const;

    void openReport(int period, int column); // a blank one, with the last balance

    // Switches
    bool GetCumulative() const { return m_cumulative; } // flows count from the start of the year
    void SetCumulative(bool cumulative); // converts them
    bool AutoCalc() const { return m_autoCalc; } // all totals and balances are worked out; off after loading
    void SetAutoCalc(bool on);
    std::optional<Param> GetParam(int question, int index, int extra) const override;
    void SetParam(int question, int index, int extra, const QString &text);

    // Changes of the rows, each within a command
    ItemId NextIdentNo(int group) const override;
    TCustomFactFlowItem &addUserRow(TCustomFactFlowItem &parent, const QString &name, int code = 0);
    // A standard row can be restored. The amounts of a line's last part are its own as well: the answer Stay leaves
    // them.
    void deleteRow(TCustomFactFlowItem &row, DeletedData answer);
    static DeletedData dataIfDeleted(const TCustomFactFlowItem &row);
    void CopyRowToLaterEditions(const TCustomFactFlowItem &row, bool withValues);
    void Reorder(); // after rows have changed places

    void Parse() override;
    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &target) const override;
    bool CanJoin() const override { return true; }
    void JoinTo(TFamily &target, const JoinRecord &what) const override;

    // A file is merged into the rows of the present forms.
    void LoadHeadFromStream(TagReader &reader) override;
    void LoadTailFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;
    void SaveTailToStream(TagWriter &writer) const override;
    // The amounts of later forms stand in the lines of that edition; the next Parse moves them. The earliest edition
    // asked for holds, and 0 withdraws the request.
    void RequestEditionConversion(int edition);
    bool handle(VmMessage &message) override;

protected:
    void joined() override { DoCreateItems(); }

private:
    void DoCreateItems();
    TDataFactFlowItem &ensureData(int ident, const QString &name = {});
    TCustomFactFlowItem &createLine(const TCustomFactFlowItem &pattern, ItemId id, TCustomFactFlowItem *parent);
    void copyUserRowsToLaterEditions();
    void dropUnusedData();
    void switched();
    void convertFlows(bool cumulative);
    void moveEarlierDifferences(bool intoBalances);
    void openWithLastBalance();
    void openYears();
    void carryBalances(int period, int column);
    TCustomFactFlowItem *joinedLine(const TCustomFactFlowItem &source, int ident);

    void loadDataRow(int ident, TagReader &reader);
    TCustomFactFlowItem &loadStoredLine(const QString &className, TagReader &reader);
    void mergeLine(TCustomFactFlowItem &stored, ItemId id);

    // Old files
    void ConvertEarlyFlowData(TagReader &reader);
    void loadOldLine(const QString &className, TagReader &reader);
    void placeHeadings();
    void convertEdition(int edition);
    void RemoveMarkedRows(); // the data rows that are marked Hidden, their lines, and the rows below those
    void MoveDataToEdition35(PeriodRange periods);
    void RepairEdition35Data(PeriodRange periods);
    void liftUserRows(PeriodRange periods);
    void freeLines(const std::function<bool(const TCustomFactFlowItem &)> &goes);

    std::vector<FlowFormEdition> m_editions = TGlbFactInpFlowFamily::officialEditions();
    bool m_cumulative = true, m_autoCalc = false;
    int m_pendingEdition = 0; // whose amounts wait for Parse to convert them
};

void registerCashFlow(); // with the settlements with the budget and the analysis form
