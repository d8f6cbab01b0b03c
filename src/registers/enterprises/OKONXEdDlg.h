#pragma once

#include "Classifier.h"

#include "widgets/Dialog.h"
#include "widgets/ListView.h"

// Picks a code of a classifier, from a list or from the tree of territories. The current row is the choice.
class TOKONXEdDlg : public Dialog {
public:
    TOKONXEdDlg(const Classifier &classifier, QWidget *parent);

    void SetInitialCode(const QString &code); // with an unlisted one no row is current, so OK can't replace it unseen
    QString ChosenCode() const; // once the dialog is confirmed

protected:
    void updateControls() override;

    ListView *m_list;

private:
    const Classifier &m_classifier;
};
