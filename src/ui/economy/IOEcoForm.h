#pragma once

#include "ui/views/PrimaryGridForm.h"

// The window of an economic table, in facts and plans. A class of its own only describes the table; this one adds what
// all share: the switch of the unit column, the rule for taxes and imported rows, the money unit of charts, the
// short title of exports.
class TIOEcoForm : public TPrimaryGridForm {
public:
    using TPrimaryGridForm::TPrimaryGridForm;
    void FormCreate() override;

protected:
    virtual QString GetShortTitle() const { return {}; } // of a window bound to a row: what follows the row's name
    void complete(TableSpec &table) const override;

    // What is switched on in the windows of a saved variant, also the next time.
    bool isRememberedOn(const QString &setting) const;
    void remember(const QString &setting, bool on) const;

private:
    QString unitSetting() const;
    void switchUnits();

    bool m_showUnits = false;
};

// The answer of a locked cell whose row has several partners: the button leads to them.
QString enteredByPartners(const QString &button);

// The answer of a cell in a period after its asset was put into operation.
QString takesNoMoreCosts();

// A window's caption, cut to fit the tab of a sheet. `prefix` is the row to which the window is bound.
QString BuildShortTitle(const QString &caption, const QString &prefix = {}, const QString &shortTitle = {});
