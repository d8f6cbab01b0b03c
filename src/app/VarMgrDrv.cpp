#include "VarMgrDrv.h"

#include "base/libraries/EntryPoint.h"

#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace {

template<class Function> Function *find(const char *name)
{
    try {
        return entryPoint<Function>(u"Quillon"_s, name);
    } catch (const Error &error) {
        qWarning("%s", error.what());
        throw Error(u"Unable to load Quillon.DLL!"_s);
    }
}

} // namespace

bool runVariantWizard(ProjectCreateStruct &record, WizardMode mode, QWidget *mainWindow)
{
    auto *const create = find<decltype(CreateAndShowWizard)>("CreateAndShowWizard");
    auto *const destroy = find<decltype(DestroyWizard)>("DestroyWizard");
    const TTeskProjectInfoStruct program{.AppHandle = mainWindow};
    if (!find<decltype(InitDLL)>("InitDLL")(&program))
        throw Error(u"Error in initialize Quillon.DLL"_s);
    const auto done = qScopeGuard([destroy] { destroy(); });
    ProjectCreateStruct wishes = record; // pages store what they have before they are cancelled
    if (WizardResult(create(&wishes, int(mode))) == WizardResult::Cancelled)
        return false;
    wishes.OrgExtInfo = record.OrgExtInfo;
    record = wishes;
    return true;
}
