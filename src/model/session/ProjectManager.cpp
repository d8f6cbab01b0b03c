#include "ProjectManager.h"

#include "base/Shell.h"
#include "base/libraries/EntryPoint.h"
#include "base/settings/IniFile.h"
#include "base/settings/SettingsFolder.h"

#include <QFileInfo>
#include <QScopeGuard>

#include <algorithm>

namespace {

const QString enterprises = QStringLiteral("Enterprises"), lastEnterprise = QStringLiteral("LastEnterprise");
const QString recentProjects = QStringLiteral("RecentProjects");

} // namespace

bool CallGetEnterpriseInfo(TOrgInfoRec &record)
{
    return entryPoint<decltype(GetEnterpriseInfo)>(QStringLiteral("Pelmora"), "GetEnterpriseInfo")(&record) != 0;
}

TProjectManager::TProjectManager(IShell &shell, const QString &variantFolder, const QString &templateFolder) :
    askRegister(CallGetEnterpriseInfo), m_shell(shell), m_folder(variantFolder), m_templates(templateFolder)
{
    const IniFile settings(SettingsIniPath());
    if (const int last = settings.integer(enterprises, lastEnterprise, INT32_MIN); last != INT32_MIN)
        LastEnterprise = last;
}

TProjectManager::~TProjectManager()
{
    OnManagerChanged = {};
    CloseAllProjects(true);
    storeSettings(SettingsIniPath(), [this](IniFile &settings) {
        if (LastEnterprise)
            settings.set(enterprises, lastEnterprise, *LastEnterprise);
        settings.removeSection(recentProjects);
        for (std::size_t i = 0; i < m_recent.size(); ++i)
            settings.set(recentProjects, QString::number(i), m_recent[i].varNum);
    });
}

void TProjectManager::LoadGlobalInfo()
{
    const QString path = m_templates + QStringLiteral("/InputGlobalInfo.MNG");
    m_shell.StartSplashProgress(QFileInfo(path).size());
    const auto done = qScopeGuard([this] { m_shell.CloseSplashProgress(); });
    m_info.LoadFromFile(path, [this](qint64 bytes) { m_shell.SplashStep(bytes); });
}

TViewManager *TProjectManager::GetViewManagers(int index) const
{
    return index >= 0 && index < Count() ? m_views[std::size_t(index)].get() : nullptr;
}

TProject *TProjectManager::GetProjects(int index) const
{
    const TViewManager *views = GetViewManagers(index);
    return views ? &views->Project() : nullptr;
}

TViewManager *TProjectManager::ViewManagerOf(const TProject &project) const
{
    const auto found =
        std::find_if(m_views.begin(), m_views.end(), [&](const auto &views) { return &views->Project() == &project; });
    return found == m_views.end() ? nullptr : found->get();
}

TProject *TProjectManager::FindProject(int varNum) const
{
    const auto found = std::find_if(
        m_views.begin(), m_views.end(), [&](const auto &views) { return views->Project().varNum == varNum; });
    return found == m_views.end() ? nullptr : &(*found)->Project();
}

bool TProjectManager::makeCurrent(const TViewManager &views)
{
    const auto place = std::find_if(m_views.begin(), m_views.end(), [&](const auto &v) { return v.get() == &views; });
    if (place == m_views.end() || place + 1 == m_views.end())
        return false;
    std::rotate(place, place + 1, m_views.end());
    return true;
}

void TProjectManager::ActivateProject(const TProject &project)
{
    if (TViewManager *views = ViewManagerOf(project)) {
        makeCurrent(*views);
        SendCommand(views, {.id = Vm::MakeFirst});
        SelectionChanged();
    }
}

QString TProjectManager::CurrentTitle() const
{
    return Count() > 0 ? GetCurrentProject()->GetFullPrjName() : DefaultTitle;
}

void TProjectManager::SelectionChanged() const
{
    if (OnManagerChanged)
        OnManagerChanged();
}

void TProjectManager::postToMainWindow(Vm id) const
{
    if (MainWindow)
        MainWindow->post({.id = id});
}

void TProjectManager::ShowView(int kind)
{
    if (TViewManager *views = kind > 0 ? CurrentViewManager() : nullptr)
        SendCommand(views, {.id = Vm::ShowView, .sub = kind, .arg = &views->Project()});
}

std::optional<int> TProjectManager::GetEntNum() const
{
    return Count() > 0 ? GetCurrentProject()->entNum : LastEnterprise;
}

void TProjectManager::SetRecentProjects(std::vector<TRecentProject> recent)
{
    m_recent = std::move(recent);
    postToMainWindow(Vm::RecentListChanged);
}

void TProjectManager::LoadOrgRecords()
{
    for (const auto &views : m_views) {
        views->Project().LoadOrgRecord();
        SendCommand(views.get(), {.id = Vm::UpdateCaption});
    }
    SelectionChanged();
}

void TProjectManager::SetFinYear_360(bool on)
{
    if (on == m_finYear360)
        return;
    m_finYear360 = on;
    for (const auto &views : m_views) {
        views->Project().setOption(Option::CalendarYear, !on);
        SendCommand(views.get(), {.id = Vm::SetModified, .arg = int(on)});
    }
}

void TProjectManager::SetOnlyInput(bool on)
{
    TViewManager *const views = CurrentViewManager();
    if (!views)
        return;
    views->Project().onlyInput = on;
    if (on)
        views->CloseNonEditableViews();
    else // the costs of single products were not kept up
        views->Project().RecalcProject(Family::Costs, 0);
}

bool TProjectManager::CloseQuery()
{
    return std::all_of(m_views.begin(), m_views.end(), [this](const auto &views) { return mayClose(*views); });
}

// "No" clears no mark: a later variant may still stop the program from ending.
bool TProjectManager::mayClose(TViewManager &views)
{
    TProject &project = views.Project();
    if (project.storing || views.IsLocked() || !views.CommitEdits())
        return false;
    if (project.readOnly || (project.stateFlag && project.editedByOther) || !project.GetDataChanged())
        return true;
    switch (m_shell.WarningYesNoCancel(
        QStringLiteral("Вариант \"%1\" содержит несохраненные данные. Сохранить?").arg(project.GetFullPrjName()))) {
    case Answer::Yes: return SaveProject(project);
    case Answer::No: return true;
    default: return false;
    }
}

void TProjectManager::close(const TViewManager &views)
{
    SendCommand(&views.Project(), {.id = Vm::ProjectClosing});
    const auto place = std::find_if(m_views.begin(), m_views.end(), [&](const auto &v) { return v.get() == &views; });
    const std::unique_ptr<TViewManager> closed = std::move(*place);
    m_views.erase(place);
}

bool TProjectManager::DoCloseProject(TViewManager &views, bool clean)
{
    try {
        if (!clean && !mayClose(views))
            return false;
        close(views);
        return true;
    } catch (const std::exception &error) {
        m_shell.ShowError(QStringLiteral("Ошибка в DoCloseProject. %1").arg(QString::fromUtf8(error.what())));
        return false;
    }
}

bool TProjectManager::CloseProject(TProject &project)
{
    TViewManager *const views = ViewManagerOf(project);
    if (!views || !DoCloseProject(*views, false))
        return false;
    SelectionChanged();
    return true;
}

// All questions come first: whoever cancels one keeps all variants open.
void TProjectManager::CloseAllProjects(bool clean)
{
    if (!clean && !CloseQuery())
        return;
    std::vector<TViewManager *> all;
    for (const auto &views : m_views)
        all.push_back(views.get());
    for (TViewManager *views : all)
        DoCloseProject(*views, true);
    SelectionChanged();
}

bool TProjectManager::handle(VmMessage &message)
{
    auto *const project = dynamic_cast<TProject *>(message.object<TVyrObject>());
    TViewManager *const views = project ? ViewManagerOf(*project) : nullptr;
    const auto toAll = [&](auto concerns) {
        for (int i = 0; i < Count(); ++i) {
            if (concerns(*GetProjects(i)))
                SendCommand(GetViewManagers(i), message);
        }
    };
    switch (message.id) {
    case Vm::ProjectDeleted:
        for (int i = 0; i < Count(); ++i)
            SendCommand(GetProjects(i), message);
        return true;
    case Vm::RemoveMarkedProjects:
        m_shell.ShowInfo(QStringLiteral("Удалим из памяти помеченные проекты.(Еще не реализовано)"));
        return true;
    case Vm::LookUpBoundsChanged: SendCommand(views, {.id = Vm::LookUpChanged}); return true;
    case Vm::ProjectScaleChanged:
    case Vm::ScaleChanged: SendCommand(views, {.id = Vm::ScaleChanged, .arg = message.arg}); return true;
    case Vm::ActiveFactorChanged:
    case Vm::FamilyChanged:
    case Vm::PartnerChanged:
    case Vm::OptionChanged1:
    case Vm::OptionChanged2: SendCommand(views, message); return true;
    case Vm::UpdateGrid:
    case Vm::RebuildViews:
    case Vm::ProblemsChanged: toAll([](const TProject &) { return true; }); return true;
    case Vm::FactProjectsChanged:
        toAll([](const TProject &p) { return p.isFact; });
        SendCommand(this, {.id = Vm::RebuildViews, .sub = message.sub, .arg = message.arg});
        return true;
    case Vm::Family139Command:
        SendCommand(GetCurrentProject(), message);
        SendCommand(CurrentViewManager(), message);
        return true;
    default: return false;
    }
}
