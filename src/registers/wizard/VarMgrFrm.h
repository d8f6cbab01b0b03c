#pragma once

#include "WizardFrame.h"

#include "base/libraries/VariantWizard.h"

// The wizard that asks for the parameters of a new variant, or changes those of an existing one.
class TwndVarMgrFrm final : public TwndWizardFrame {
public:
    TwndVarMgrFrm(const ProjectCreateStruct &params, WizardMode mode, QWidget *parent);

    const ProjectCreateStruct &params() const { return m_params; }

private:
    ProjectCreateStruct m_params;
};
