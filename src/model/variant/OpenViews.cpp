#include "ViewManager.h"

#include "ViewKinds.h"

#include "base/IniFile.h"
#include "base/SettingsFolder.h"

#include <algorithm>

namespace {

constexpr int MostRemembered = 3;
const QString varType = QStringLiteral("VarType"), activity = QStringLiteral("Activity");

QString sectionOf(const TProject &project) { return QStringLiteral("Project_%1").arg(*project.varNum); }
QString listOf(const TProject &project) { return QStringLiteral("OpenViews_%1").arg(project.entType); }

// What the settings remember of the variant; it may have had another kind then.
QString remembered(const TProject &project)
{
    if (!project.varNum || *project.varNum <= 0)
        return {};
    const IniFile settings(ProjectsIniPath());
    const QString section = sectionOf(project), type = settings.text(section, varType), kind = settings.text(section, activity);
    if (type != project.GetVarType() && (!type.isEmpty() || project.IsUnion()))
        return {};
    return kind.isEmpty() || kind == Activity::name(project.entType) ? settings.text(section, listOf(project)) : QString();
}

bool isRemembered(const IView &view)
{
    const int kind = view.ViewKind();
    return kind != 450 && kind != 800 && kind != 810 && !view.GetViewItem() && !view.IsAuxiliary();
}

} // namespace

void TViewManager::SaveOpenViews() const
{
    if (!m_project->varNum || *m_project->varNum <= 0)
        return;
    QStringList kinds;
    for (auto view = m_views.rbegin(); view != m_views.rend() && kinds.size() < MostRemembered; ++view) {
        if (isRemembered(**view))
            kinds.prepend(QString::number((*view)->ViewKind()));
    }
    try {
        IniFile settings(ProjectsIniPath());
        const QString section = sectionOf(*m_project);
        settings.set(section, varType, m_project->GetVarType());
        settings.set(section, activity, Activity::name(m_project->entType));
        settings.set(section, listOf(*m_project), kinds.join(u','));
        settings.save();
    } catch (const Error &error) { // the windows are worth no message
        qWarning("%s", error.what());
    }
}

void TViewManager::RestoreOpenViews()
{
    QStringList kinds = remembered(*m_project).split(u',', Qt::SkipEmptyParts);
    if (kinds.isEmpty())
        kinds << QString::number(DefaultViewKind());
    for (const QString &text : kinds) {
        bool isNumber = false;
        const int kind = text.trimmed().toInt(&isNumber);
        if (isNumber && !FindView(kind))
            create(kind, true);
    }
}
