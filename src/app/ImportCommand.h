#pragma once

#include "base/libraries/ProjectCreateStruct.h"
#include "widgets/Dialog.h"

class TMainPlanForm;
class TProjectManager;

// The menu command that makes a fact variant from the data file of an accounting system.
void ImportDataFile(TMainPlanForm &form);

// Shows the enterprise that the file names, and asks which one of the register it is and what to call the variant.
class TImportAskNameDlg final : public Dialog {
public:
    TImportAskNameDlg(TProjectManager &manager, const ProjectCreateStruct &wishes, QWidget *parent);

    ProjectCreateStruct wishes() const;

protected:
    void updateControls() override;

private:
    ProjectCreateStruct m_wishes;
    QString m_enterprise; // empty until one is chosen
    QWidget *m_variantName = nullptr;
};

// The faults that an import has met. Confirming keeps the new variant.
class TImportErrorDlg final : public Dialog {
public:
    TImportErrorDlg(const QStringList &errors, bool hasVariant, QWidget *parent);

private:
    void save();

    const QString m_text;
};
