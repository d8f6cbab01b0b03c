#pragma once

#include "widgets/Dialog.h"

class QPlainTextEdit;
class TProject;

// What the user notes about a variant: its name, a description, a document that belongs to it.
class TfmPlanInfo final : public Dialog {
public:
    TfmPlanInfo(const TProject &project, QWidget *parent);

    void store(TProject &project) const;

protected:
    void updateControls() override;
    bool mayClose(bool confirmed) override;

private:
    QString m_name, m_document;
    QPlainTextEdit *m_notes;
    QPushButton *m_open;
};
