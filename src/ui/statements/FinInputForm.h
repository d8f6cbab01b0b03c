#pragma once

#include "ui/dialogs/Losses.h"
#include "ui/views/PrimaryGridForm.h"

class TFinLocalInFamily;
class TFinLocalInpItem;

// A statement as it is entered. Those of the official forms show one period at a time, with the columns of its form.
// A descendant names its columns, and adds buttons and commands of its own.
class TFinInputForm : public TPrimaryGridForm {
public:
    TFinInputForm(TViewManager &link, int viewKind, int family) : TPrimaryGridForm(link, viewKind), m_family(family) { }

    void FormCreate() override;

    PeriodRange periodChoice() const override; // a plan has the opening values alone
    TFinLocalInFamily &family() const;
    TFinLocalInpItem *currentRow() const;

    // Commands of its menu
    void addRow();
    void renameRow();
    void deleteRow();
    void copyToNext(); // the values of the current column to the next period
    void copyTo(); // to another column, perhaps of another period

protected:
    TableSpec statement() const; // the description that all statements share
    TableSpec listOfFigures() const; // the same with one column of values, and without line codes
    PeriodRange periodsSinceYearStart() const; // with period 0, if that has a report
    virtual VariantCommand copiesColumn(Cell source, Cell target) const; // in every row
    bool isReadOnly() const override;
    void rowsChanged(const TVyrItem *added = nullptr); // rebuilds all windows and moves the cursor to that row

private:
    const int m_family;
};

QList<ViewButton> finDataCommands(); // copying and clearing, in a statement all rows at once
ViewButton copiesToPeriod(); // the last of these
