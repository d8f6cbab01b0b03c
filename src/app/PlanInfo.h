#pragma once

#include "widgets/Dialog.h"

class QPlainTextEdit;
class TProject;
class VariantFolder;

// Dialog for a variant's name, description and attached document.
class TfmPlanInfo final : public Dialog {
public:
    TfmPlanInfo(const TProject &project, const VariantFolder &folder, QWidget *parent);

    void store(TProject &project) const;

protected:
    void updateControls() override;
    bool mayClose(bool confirmed) override;

private:
    QString m_name, m_document;
    QPlainTextEdit *m_notes;
    QPushButton *m_open;
};
