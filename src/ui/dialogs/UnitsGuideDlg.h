#pragma once

#include "base/UnitsGuide.h"
#include "widgets/Dialog.h"
#include "widgets/ListView.h"

// The units of measure in their groups: to look at, or to choose one.
class UnitsGuideDlg final : public Dialog {
public:
    static void ShowGuide(const TUnitsGuideDrv &guide, QWidget *parent);
    // Begins at the unit that is given. `only` offers that unit alone, and none. True: chosen; code -1: none.
    static bool SelectUnit(const TUnitsGuideDrv &guide, TUnitDef &unit, QWidget *parent, int only = 0);

protected:
    void updateControls() override;

private:
    UnitsGuideDlg(const TUnitsGuideDrv &guide, QWidget *parent, bool chooses, int only);

    const TUnitDef *current() const; // nothing for a group
    void setCurrent(int code);

    std::vector<const TUnitDef *> m_rows; // nothing for a group
    const bool m_chooses;
    ListView *m_list;
};
