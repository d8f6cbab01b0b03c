#pragma once

#include "FinFlag.h"
#include "FinGlobalInpItem.h"
#include "MasteredItem.h"

class TFinLocalInFamily;

// A statement row of a variant: the values of a template row. What it is called and how it is worked out depends on the
// edition of the forms that holds in a period.
class TFinLocalBaseItem : public TMasteredItem {
public:
    using TMasteredItem::TMasteredItem;

    TFinGlobalInpItem &master() const { return static_cast<TFinGlobalInpItem &>(*source()); }
    int edition(int period) const;

    // empty: the form has no such row.
    QString GetFinItemName(int period) const { return master().GetItemName(edition(period)); }
    EcoSet GetFinItemFlags(int period) const { return master().GetItemFlags(edition(period)); }
    int GetFinItemRowCode(int period) const { return master().GetRowCode(edition(period)); } // 0: none
    int GetOrderNo(int period) const { return master().GetOrderNo(edition(period)); }
    int GetRowLevel(int period) const { return master().GetItemLevel(edition(period)); }
    bool hasFlag(int period, FinFlag::Element flag) const { return GetFinItemFlags(period).has(flag); }

    QString GetName() const override; // that of the last period
    Kind GetValueKind(int code) const override;
};

class StatementColumn;

// How much detail the balance sheet shows.
namespace BalanceView {
enum Type : int { Standard, Extended, Full };
}

// A row of a statement that is entered. Sub-rows are rows below it, foreseen by the form or added by the user.
class TFinLocalInpItem : public TFinLocalBaseItem {
public:
    using TFinLocalBaseItem::TFinLocalBaseItem;

    // Added to the code of a value: what windows and documents show of it. A line counts its neighbours that the chosen
    // view hides, and takes what is entered as the sum.
    static constexpr int AsShown = 1000;
    bool isListed(int period) const; // by the chosen view
    const TFinLocalInpItem *countingLine() const; // that shows this row's amount while it is hidden; mostly null

    bool isUserRow() const { return master().isUserRow(); }
    bool IsStandard() const override { return !isUserRow(); }
    TFinLocalInpItem *parentRow() const { return static_cast<TFinLocalInpItem *>(parent()); }
    std::vector<TFinLocalInpItem *> subRows(int period) const; // those that the period's form has
    std::vector<TFinLocalInpItem *> subRowsIn(int edition) const;
    int GetRowLevel(int period) const;
    bool IsExpandable() const override;
    bool isDeduction(int period) const; // documents print it in brackets
    bool isPrintedEntry(int period) const; // the official form asks for it

    // A computed row is read-only, except for a total that names a part to take the difference.
    bool isComputed(int period) const;
    bool CanStoreValue(int period, int code) const override;
    bool isTyped(int period, int column) const override; // a total that is entered stands in its parts

    Fixed GetData(int period, int code) const override;
    Kind GetValueKind(int code) const override;
    // Entering a total stores the difference in that part.
    void SetData(int period, int code, Fixed value) override;
    QString refusal(int period, int code, Fixed value) const; // why the value is not allowed; empty if it is

    std::optional<Param> GetParam(int question, int period = 0, int code = 0) const override;
    void CopyPeriodData(int code, int from, int to) override;
    void ClearPeriodData(int code, int from, int to) override;

    Fixed currentValue(int period, int column) const; // up to date even before the calculator has run
    void evaluate(PeriodRange periods) override; // planned periods, for rows that have a formula for them

private:
    // The row whose flags apply: for a user row, its parent.
    const TFinLocalInpItem &formRow() const { return isUserRow() && parentRow() ? *parentRow() : *this; }
    TFinLocalInFamily &inputFamily() const;
    TFinLocalInpItem *restPart(int period) const; // takes the difference when this total is entered
    std::vector<TFinLocalInpItem *> enteredParts(int period) const;
    std::vector<TFinLocalInpItem *> hiddenNeighbours(int period) const; // that this line counts
    Fixed hiddenSum(int period, int column) const;
    void copyFrom(const StatementColumn &figures, int period, int code); // its own figure and those of its parts
};

// A row of the simplified tax statements. Those that the user may add are there from the start, but not in use.
class TFinLocalInpMonoItem final : public TFinLocalInpItem {
public:
    using TFinLocalInpItem::TFinLocalInpItem;

    static constexpr std::uint32_t NotInUse = 1;
    bool isInUse() const { return (Flags() & NotInUse) == 0; }
    void setInUse(bool inUse) { SetFlags(inUse ? Flags() & ~NotInUse : Flags() | NotInUse); }

    void SetMasterItem(TVyrItem &master) override;

protected:
    std::uint32_t ownFlags() const override { return Deleted | NotInUse; }
};

// A row of a statement that the program works out.
class TFinLocalOutItem final : public TFinLocalBaseItem {
public:
    using TFinLocalBaseItem::TFinLocalBaseItem;

    EcoSet GetTemplateFlags() const { return source() ? GetFinItemFlags(lastPeriod()) : EcoSet(); }
    int GetRowLevel() const { return source() ? TFinLocalBaseItem::GetRowLevel(lastPeriod()) : 0; }

    Fixed GetIntervalValue(int code, int from, int to) const override; // of a balance sheet the state at `to`
};

void registerLocalStatementRows();
