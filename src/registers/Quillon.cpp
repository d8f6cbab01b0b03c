#include "wizard/OkvedEdDlg.h"
#include "wizard/VarMgrFrm.h"

#include <QApplication>
#include <QPointer>

// The library's entry points; all else in it is hidden.

namespace {

QPointer<QWidget> hostWindow;

} // namespace

std::uint8_t InitDLL(const TTeskProjectInfoStruct *program)
{
    hostWindow = program->AppHandle;
    return qobject_cast<QApplication *>(QCoreApplication::instance()) != nullptr;
}

std::int32_t CreateAndShowWizard(ProjectCreateStruct *record, std::int32_t mode)
{
    const auto wizardMode = WizardMode(mode & 0xFF);
    record->OrgExtInfo = nullptr;
    TwndVarMgrFrm wizard(*record, wizardMode, hostWindow);
    if (!wizard.run())
        return std::int32_t(WizardResult::Cancelled);
    *record = wizard.params();
    return std::int32_t(wizardMode == WizardMode::Create ? WizardResult::Created : WizardResult::Changed);
}

std::uint8_t DestroyWizard()
{
    hostWindow.clear();
    return true;
}

std::uint8_t SelectOkved(OkvedSelectBuffer *buffer)
{
    const auto chosen = TOkvedEdDlg::Execute(Classifier::Okved, buffer->Code, hostWindow);
    if (chosen)
        *buffer = {chosen->code, chosen->title};
    return chosen.has_value();
}
