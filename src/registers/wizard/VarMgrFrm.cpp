#include "VarMgrFrm.h"

#include "VarCreate.h"
#include "VarCreateParams.h"

using namespace Qt::StringLiterals;

TwndVarMgrFrm::TwndVarMgrFrm(const ProjectCreateStruct &params, WizardMode mode, QWidget *parent) :
    TwndWizardFrame(
        mode == WizardMode::Create ? u"Создание нового варианта"_s : u"Изменение существующего варианта"_s, parent),
    m_params(params)
{
    if (m_params.IsFact)
        m_params.PlanKind = ProjectCreateStruct::FactVariant;
    else if (mode == WizardMode::Change && m_params.PlanKind == ProjectCreateStruct::FactVariant)
        m_params.PlanKind = ProjectCreateStruct::Plan;
    AddPage(new TpgVarCreate(m_params, mode));
    AddPage(new TpgVarCreateParams(m_params, mode));
}
