#include "ProjectManager.h"
#include "ViewKinds.h"

#include "base/settings/IniFile.h"
#include "base/settings/SettingsFolder.h"
#include "model/names/Views.h"

namespace {

constexpr int MostRemembered = 3;
const QString varType = QStringLiteral("VarType"), activity = QStringLiteral("Activity");

QString sectionOf(const TProject &project) { return QStringLiteral("Project_%1").arg(*project.varNum); }
QString listOf(const TProject &project) { return QStringLiteral("OpenViews_%1").arg(project.entType); }

// What the settings remember of the variant; it may have had another kind then.
QString remembered(const TProject &project, const IniFile &settings)
{
    if (!project.varNum || *project.varNum <= 0)
        return {};
    const QString section = sectionOf(project), type = settings.text(section, varType),
                  kind = settings.text(section, activity);
    if (type != project.GetVarType() && (!type.isEmpty() || project.IsUnion()))
        return {};
    return kind.isEmpty() || kind == Activity::name(project.entType) ? settings.text(section, listOf(project))
                                                                     : QString();
}

QString placeOf(int kind) { return QStringLiteral("Bounds_%1").arg(kind); }
QString periodOf(int kind) { return QStringLiteral("Period_%1").arg(kind); }

QString textOf(const QRect &r)
{
    return QStringLiteral("%1,%2,%3,%4").arg(r.x()).arg(r.y()).arg(r.width()).arg(r.height());
}

std::optional<QRect> boundsOf(const QString &text)
{
    constexpr int BeyondAnyScreen = 100'000;
    const QStringList parts = text.split(u',');
    const auto isPlausible = [](const QString &part) { return std::llabs(part.toInt()) < BeyondAnyScreen; };
    return parts.size() == 4 && std::all_of(parts.begin(), parts.end(), isPlausible)
        ? std::optional(QRect(parts[0].toInt(), parts[1].toInt(), parts[2].toInt(), parts[3].toInt()))
        : std::nullopt;
}

bool isRemembered(const IView &view)
{
    const int kind = view.ViewKind();
    return kind != View::InvestmentSummary && kind != View::FinancialSummary && kind != View::ShortSummary
        && !view.GetViewItem() && !view.IsAuxiliary();
}

} // namespace

void TViewManager::SaveOpenViews() const
{
    if (!m_project->varNum || *m_project->varNum <= 0)
        return;
    std::vector<const IView *> shown;
    for (auto view = m_views.rbegin(); view != m_views.rend() && shown.size() < MostRemembered; ++view) {
        if (isRemembered(**view))
            shown.push_back(*view);
    }
    storeSettings(ProjectsIniPath(), [&](IniFile &settings) {
        const QString section = sectionOf(*m_project);
        settings.set(section, varType, m_project->GetVarType());
        settings.set(section, activity, Activity::name(m_project->entType));
        QStringList kinds;
        for (const IView *view : shown) {
            kinds.prepend(QString::number(view->ViewKind()));
            settings.set(section, placeOf(view->ViewKind()), textOf(view->ViewBounds()));
            settings.set(section, periodOf(view->ViewKind()), view->ShownPeriod());
        }
        settings.set(section, listOf(*m_project), kinds.join(u','));
    });
}

// All windows fill the main window or none does: those of other variants stay as they are.
bool TViewManager::mayTake(const QRect &bounds) const
{
    for (int i = 0; i < m_owner.Count(); ++i) {
        const IView *const other =
            m_owner.GetViewManagers(i) == this ? nullptr : m_owner.GetViewManagers(i)->LastView();
        if (other && other->ViewBounds().isEmpty() != bounds.isEmpty())
            return false;
    }
    return true;
}

void TViewManager::RestoreOpenViews()
{
    const IniFile settings(ProjectsIniPath());
    for (const QString &text : remembered(*m_project, settings).split(u',', Qt::SkipEmptyParts)) {
        bool isNumber = false;
        const int kind = text.trimmed().toInt(&isNumber);
        IView *const view = isNumber && !FindView(kind) ? create(kind, WhyNot::Kept) : nullptr;
        if (!view)
            continue;
        const std::optional<QRect> bounds = boundsOf(settings.text(sectionOf(*m_project), placeOf(kind)));
        if (bounds && mayTake(*bounds))
            view->SetViewBounds(*bounds);
        view->ShowPeriod(settings.integer(sectionOf(*m_project), periodOf(kind), 1));
    }
    if (m_views.empty())
        create(DefaultViewKind(), WhyNot::Kept);
}
