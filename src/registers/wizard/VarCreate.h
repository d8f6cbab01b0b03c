#pragma once

#include "ActivityCodes.h"
#include "WizardFrame.h"

#include "base/libraries/OrgInfoRec.h"
#include "base/libraries/VariantWizard.h"

class QComboBox;

// The wizard's first page: whose variant it is, its name, its kind and its money.
class TpgVarCreate final : public TwndWizardPage {
public:
    TpgVarCreate(ProjectCreateStruct &params, WizardMode mode);

    void updateControls() override;
    QWidget *firstField() override;
    Obstacle obstacle() const override;
    void Store() override;
    QString helpTopic() const override;

private:
    bool isEnterpriseKnown() const { return !m_params.EntName.isEmpty(); }
    void chooseEnterprise();
    bool chooseActivityCode(QString &code);
    void take(const TOrgInfoRec &enterprise);
    void showEnterprise();

    ProjectCreateStruct &m_params;
    const WizardMode m_mode;
    const TdmInput m_classifier;
    PickEdit *m_enterprise;
    TextEdit *m_name;
    QComboBox *m_activity;
    int m_suggestedActivity = ProjectCreateStruct::Production; // by the chosen enterprise
};
