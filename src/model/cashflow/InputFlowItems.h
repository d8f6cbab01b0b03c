#pragma once

#include "FlowFlag.h"

#include "model/names/CashFlowRows.h"
#include "model/rows/CustomHeaderItem.h"

class TCustomFactFlowItem;
class TFactInputFlowFamily;

// The values of the rows of the cash-flow report. All are money.
namespace FlowCode {

enum Number : int {
    Reported = 0, // of the period, or since the year began: as the family's switch says
    YearBefore = 1, // the same a year earlier
    OfPeriod = 100, // the reported amount of the period alone, whatever the switch
    Shown = 200, // by the display settings: of the periods that are shown as one, in the displayed unit
    ShownUnscaled = 207, // of the opening balance: the same in whole units of the currency
    Compared = 250, // the shown amount against the base that the analysis has chosen
};

inline constexpr int columns[] = {Reported, YearBefore};

} // namespace FlowCode

// The first version of the file format with each change of the cash-flow report.
namespace FlowVersion {
inline constexpr int TodaysIdents = 16, UnscaledDifferences = 27, Editions = 31, FinalForm2011 = 32;
}

// One quantity of the report. It holds the amounts of all periods, whichever edition of the form shows them.
class TDataFactFlowItem final : public TCustomHeaderItem {
public:
    static constexpr const char *ClassName = "TDataFactFlowItem";
    using TCustomHeaderItem::TCustomHeaderItem;

    bool IsStandard() const override { return GetIdentNo() < FlowLine::FirstOfUser; }
    TCustomFactFlowItem *GetEditionRow(int period) const; // null: the form of that period has no such line
    QString GetLineName(int period) const;

    // False for what never counts from the start of the year: the balances, and with automatic totals the exchange
    // differences, which are then carried on from period to period.
    bool isFlow() const;
    bool isTyped(int period, int column) const override; // no total or balance that follows the lines
    Fixed GetData(int period, int code) const override;
    Fixed ofPeriod(int period, int column) const; // both whatever the family's switch
    Fixed sinceYearStart(int period, int column) const;

private:
    const TFactInputFlowFamily &report() const;
};

// The line of a quantity in one edition of the form: its name, code and place. Its amounts stand in the data row of
// the same ident.
class TCustomFactFlowItem final : public TCustomHeaderItem {
public:
    static constexpr const char *EnteredClass = "TInpFactFlowItem", *OldClass = "TOldFactFlowItem";

    enum class Sort {
        Entered, // a flow, or a sum of flows
        Added, // the exchange differences
        Total, // the closing balance
        Opening,
        Old, // of a file before format version 31, while it is read: it holds its amounts itself
    };
    TCustomFactFlowItem(const RowClass &rowClass, Sort sort) : TCustomHeaderItem(rowClass), m_sort(sort) { }

    TFactInputFlowFamily &report() const;
    TDataFactFlowItem *LinkHost() const; // null for a heading
    TCustomFactFlowItem *parentLine() const { return static_cast<TCustomFactFlowItem *>(parent()); }
    std::vector<TCustomFactFlowItem *> parts() const; // the rows below that carry values
    bool holdsAmount(int period, int column) const; // in it or in one of these
    PeriodRange periods() const; // in which its edition holds
    Sort sort() const { return m_sort; }

    int Code = 0; // of the line; 0: none
    QString GetCode() const override { return Code > 0 ? QString::number(Code) : QString(); }
    void SetCode(const QString &code) override;
    int LinkNumber() const { return m_linkNumber; } // its row in the analysis form; -1: none. Files don't keep it
    void SetLinkNumber(int ident);
    void RenameLinkedRows(const QString &name); // those of the later editions; they get its link too
    int proposedCode() const; // for a new row below; 0: none
    void keepOtherLast(); // of a group that has got a row: its line "other" stays the last one shown

    bool isHeading() const { return HasEcoFlag(FlowFlag::Heading); }
    bool isOutflow() const { return HasEcoFlag(FlowFlag::Outflow); }
    bool carriesValues() const { return !isHeading() && !IsDeleted(); }
    bool IsStandard() const override { return GetIdentNo() < FlowLine::FirstOfUser; }
    bool CanDelete() const override;
    bool CanRename() const override;
    bool CanInsertChild() const override;
    bool IsExpandable() const override;
    int GetLevel() const override;

    // A total can be entered, as the enterprise has reported it, and is then checked against its parts. While it agrees
    // with them or is empty, it follows their edits. An automatic total is always worked out.
    bool isTotal() const { return m_sort == Sort::Total || !parts().empty(); }
    bool IsAutoTotal() const;
    Fixed workedOut(int period, int column) const; // of a total: what its parts give
    void SumChildren(PeriodRange periods);

    Fixed GetData(int period, int code) const override;
    void SetData(int period, int code, Fixed value) override; // an edit; emptying a total has it worked out
    void put(int period, int column, Fixed value); // no total follows
    Kind GetValueKind(int) const override { return isHeading() ? Kind::None : Kind::Money; }
    bool CanStoreValue(int period, int code) const override;
    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;

    // These apply to the rows below too, within the periods of its edition.
    void CopyPeriodData(int code, int from, int to) override;
    void ClearPeriodData(int code, int from, int to) override;
    void CopyValue(int sourceColumn, int targetColumn, int targetPeriod, int sourcePeriod);
    void AssignValues(TCustomFactFlowItem &target) const; // those of its edition's periods

    void LoadHeadFromStream(TagReader &reader) override;
    void SaveHeadToStream(TagWriter &writer) const override;

protected:
    int EcoFlagsVersion() const override { return FlowVersion::Editions; }
    std::uint32_t oldFlags(std::uint32_t flags) const override;

private:
    enum YearToDate { PerPeriod, Cumulative, NeverConverted }; // as files say it
    YearToDate GetYearToDate() const;
    void loadOldHead(TagReader &reader);
    void copyBelow(int sourceColumn, int targetColumn, int targetPeriod, int sourcePeriod);
    void clearBelow(int period, int column);

    const Sort m_sort;
    int m_linkNumber = -1;
};

// Made before the amounts of a row or, with the root, of a whole report change, it notes the totals that will have to
// follow.
class FollowingTotals {
public:
    FollowingTotals(const TCustomFactFlowItem &row, int period, int column);
    void noteBalancesLike(int sourcePeriod, int sourceColumn); // of a report into which that one is copied
    void update() const;

private:
    struct Total {
        TCustomFactFlowItem *row;
        int period;
        bool standsAlone; // a closing balance that was entered without any flow
    };
    void note(TCustomFactFlowItem &total, int period);
    void noteLaterBalances();
    void noteLaterReports();

    TFactInputFlowFamily *m_report;
    int m_period, m_column;
    bool m_opensReport = false; // if it gets its first flow
    std::vector<Total> m_totals; // from the lowest up
};

Fixed shownFlow(const TCustomFactFlowItem &row, int period, int code); // the codes from FlowCode::OfPeriod on

void registerFlowItems();
