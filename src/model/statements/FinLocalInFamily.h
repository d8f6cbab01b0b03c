#pragma once

#include "FinGlobalFamilies.h"
#include "FinLocalBaseFamily.h"

#include "model/names/Groups.h"
#include "model/rows/DeletedData.h"
#include "model/rows/RowPointer.h"
#include "model/variant/Messages.h"

#include <functional>
#include <span>

// A statement that is entered: every period of a fact variant, the opening values of a plan.
class TFinLocalInFamily : public TFinLocalBaseFamily, public CommandTarget {
public:
    TFinLocalInFamily(int familyNo, int second, int section, const char *rowClass = "TFinLocalInpItem") :
        TFinLocalBaseFamily(familyNo, second, {TFinGlobalInpFamily::Number, section, rowClass})
    {
    }

    TFinLocalInpItem *inputRow(int ident) const { return static_cast<TFinLocalInpItem *>(row(ident)); }
    TFinLocalInpItem *FindFamilyItemEx(int group, int lineCode, int period) const; // by the form's own line code

    // Rows of the user. In periods where the parent had no sub-rows, the first one takes over its values; those of the
    // last one go back to it if the answer is Stay.
    TFinLocalInpItem &AddUserRow(TFinLocalInpItem &parent, TFinGlobalInpItem &master);
    DeletedData dataIfDeleted(const TFinLocalInpItem &row) const;
    void RemoveUserRow(TFinLocalInpItem &row, DeletedData answer);
    // Rows of the old name in other variants keep it. False: its parent has a row of the new name.
    bool RenameUserRow(TFinLocalInpItem &row, const QString &name);
    bool hasUserRows() const;

    // These apply to every row. Amounts from before 1998 are converted for the denomination.
    void ClearSubCol(int column, int from, int to);
    void CopySubCol(int column, int from, int to) { CopyColToLaterPeriods(column, column, from, to); }
    void CopyColToLaterPeriods(int sourceColumn, int targetColumn, int sourcePeriod, int lastPeriod);
    void CopyAnyColToAnyCol(int sourceColumn, int targetColumn, int sourcePeriod, int targetPeriod);

    // A column of one period, as another period states it: in the lines of its form and in its money.
    StatementColumn inFormOf(int period, int source, int column) const;

    // Periods that came to another edition of the forms are restated in its lines.
    void periodsMoved(const TDateManager &before) override;

    // Of a total that is entered, what its other parts leave; null for all other rows.
    virtual TFinLocalInpItem *workedOutRest(const TFinLocalInpItem & /*total*/, int /*period*/) const
    {
        return nullptr;
    }
    struct CountedRow {
        int ident, line; // the line shows the row's amount while the chosen view hides the row
    };
    virtual std::span<const CountedRow> countedRows() const { return {}; }
    virtual void enter(TFinLocalInpItem &row, int period, int column, Fixed value) { row.store(period, column, value); }

    void Evaluate(int from, int to) override;
    void CloneTo(TFamily &target) const override;

    bool CanJoin() const override { return true; }
    // Replaces the target's statement of these dates. A row of the user goes to the row that the record names, else to
    // the one of the same name, which is added if need be.
    void JoinTo(TFamily &target, const JoinRecord &what) const override;

    TVyrItem *inputItem() const { return m_inputItem; } // the row that announced itself last
    bool handle(VmMessage &message) override;

protected:
    void saveExtra(const TVyrItem &row, TagWriter &writer) const override;
    void loadRow(ItemId id, TagReader &reader) override;

    // Files an error when the totals of a balance sheet, or of a statement like it, differ at the end of the period.
    void compareSides(TFinLocalInpItem &assets, const TFinLocalInpItem &liabilities, int period);

    // Calls back for each printed row whose comparison column differs from what the earlier period says.
    void compare(int period, int earlier, const std::function<void(TFinLocalInpItem &)> &differs);

private:
    void storeColumn(const StatementColumn &figures, int period, int column);
    TFinGlobalInpFamily &templates() const;
    TFinLocalInpItem *rowFor(const TFinLocalInpItem &source, const JoinRecord &what);

    RowPointer m_inputItem;
};
