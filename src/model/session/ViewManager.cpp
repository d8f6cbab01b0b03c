#include "ViewManager.h"

#include "ProjectManager.h"
#include "ViewKinds.h"

#include "base/Shell.h"

#include <QScopedValueRollback>

#include <algorithm>

namespace {

bool isAnyOf(const IView *view, std::initializer_list<int> kinds)
{
    return std::find(kinds.begin(), kinds.end(), view->ViewKind()) != kinds.end();
}

} // namespace

TViewManager::TViewManager(TProjectManager &owner, Owned<TProject> project) :
    m_owner(owner), m_project(std::move(project))
{
    m_project->onCalculated = [this] {
        InvalidateViews();
        m_owner.postToMainWindow(Vm::ProjectActivated);
    };
}

TViewManager::~TViewManager()
{
    SaveOpenViews();
    m_project->onCalculated = {};
    while (!m_views.empty()) {
        IView &view = *m_views.back();
        DetachView(view);
        view.DeleteView();
    }
}

bool TViewManager::isOpen(const IView *view) const
{
    return std::find(m_views.begin(), m_views.end(), view) != m_views.end();
}

template<class Visit> void TViewManager::forEachView(Visit visit) const
{
    for (IView *view : std::vector(m_views)) {
        if (isOpen(view))
            visit(*view);
    }
}

IView *TViewManager::LastView() const
{
    if (m_views.empty() || (m_views.size() == 1 && m_views.back()->HasOption(ViewOption::Closing)))
        return nullptr;
    return m_views.back();
}

IView *TViewManager::FindView(int kind) const
{
    const auto found =
        std::find_if(m_views.begin(), m_views.end(), [&](const IView *view) { return view->ViewKind() == kind; });
    return found == m_views.end() ? nullptr : *found;
}

void TViewManager::AttachView(IView &view)
{
    if (isOpen(&view))
        return;
    m_views.push_back(&view);
    view.m_link = this;
    view.post({.id = Vm::ViewAttached, .arg = m_project.get()});
}

void TViewManager::DetachView(IView &view)
{
    std::erase(m_views, &view);
    view.m_link = nullptr;
}

void TViewManager::ViewActivated(IView &view)
{
    const auto place = std::find(m_views.begin(), m_views.end(), &view);
    if (m_activating || place == m_views.end())
        return;
    const QScopedValueRollback guard(m_activating, true); // raised windows report their own activation
    std::rotate(place, place + 1, m_views.end());
    if (m_owner.makeCurrent(*this) && m_views.size() > 1) {
        forEachView([&](IView &other) {
            if (&other != &view)
                other.BringToFront();
        });
        view.BringToFront();
    }
    SelectionChanged();
}

bool TViewManager::ViewClosing(IView &view)
{
    if (view.HasOption(ViewOption::LockedForExport) || !view.CommitEdit())
        return false;
    if (!view.IsAuxiliary()) {
        m_defaultKind = view.ViewKind();
        m_lastBounds = view.ViewBounds();
    }
    DetachView(view);
    view.SetOption(ViewOption::Closing, true);
    SelectionChanged();
    return true;
}

void TViewManager::SelectionChanged() { m_owner.SelectionChanged(); }

IView *TViewManager::create(int kind, WhyNot whyNot, TVyrItem *item)
{
    IShell &shell = m_owner.shell();
    if (!hasViewClass(kind)) {
        if (whyNot == WhyNot::Told)
            shell.ask(
                {.kind = IShell::Message::Kind::Plain, .text = QStringLiteral("Данный пункт меню еще не реализован")});
        return nullptr;
    }
    try {
        IView *const view = GetViewClass(kind)(*this, kind, item);
        AttachView(*view);
        view->BringToFront();
        ViewActivated(*view);
        return view;
    } catch (const EViewNotice &notice) {
        if (whyNot == WhyNot::Told)
            notice.show(shell);
    } catch (const EReflexCrtError &error) {
        if (whyNot == WhyNot::Told)
            shell.ShowWarning(error.text());
    } catch (const Error &) { // damaged settings name a window of other variants
        if (whyNot == WhyNot::Told)
            throw;
    }
    return nullptr;
}

IView *TViewManager::ShowView(int kind)
{
    IView *const open = FindView(kind);
    if (open)
        open->BringToFront();
    return open ? open : create(kind, WhyNot::Told);
}

IView *TViewManager::ShowItemView(int kind, TVyrItem &item)
{
    for (IView *view : m_views) {
        if (view->ViewKind() == kind && view->GetViewItem() == &item) {
            view->BringToFront();
            return view;
        }
    }
    return create(kind, WhyNot::Told, &item);
}

IView *TViewManager::ShowGraphic()
{
    if (!CanChartActiveView())
        return nullptr;
    IView &view = *LastView();
    GraphicList = view.GetGraphicReflectors();
    IView *const chart = GraphicList ? create(View::Chart, WhyNot::Told) : nullptr;
    GraphicList.reset();
    view.ClearMarks();
    return chart;
}

int TViewManager::DefaultViewKind() const
{
    if (m_defaultKind != 0)
        return m_defaultKind;
    return m_project->IsUnion() && !m_project->isFact ? View::Forecast
        : m_project->IsSimplifiedTax()                ? View::Property
                                                      : View::Balance;
}

void TViewManager::RecalcProject(int family, int from)
{
    const IShell::Wait wait(m_owner.shell());
    m_project->RecalcProject(family, from);
}

void TViewManager::InvalidateViews()
{
    forEachView([](IView &view) { view.InvalidateView(); });
}

void TViewManager::InvalidateViewKind(int kind)
{
    if (IView *view = FindView(kind))
        view->InvalidateView();
}

void TViewManager::SetActiveFactor(int family, int factor)
{
    m_project->SetActiveFactor(family, factor);
    PostToViews({.id = Vm::ActiveFactorChanged, .sub = family});
}

void TViewManager::SetLookUp(const LookUpWindow &window)
{
    const bool scaled = m_project->lookUp().scale != window.scale;
    m_project->SetLookUp(window);
    SendCommand(this, {.id = scaled ? Vm::ScaleChanged : Vm::LookUpChanged});
}

void TViewManager::PostToViews(const VmMessage &message)
{
    forEachView([&](IView &view) { view.post(message); });
}

Arg TViewManager::PerformToViews(const VmMessage &message, int kind)
{
    Arg answer;
    for (IView *view : newestFirst()) {
        if (isOpen(view) && (kind == 0 || view->ViewKind() == kind))
            answer = SendCommand(view, message);
    }
    return answer;
}

bool TViewManager::CommitEdits() const
{
    const auto found = std::find_if_not(m_views.begin(), m_views.end(), std::mem_fn(&IView::CommitEdit));
    if (found == m_views.end())
        return true;
    IView *const refusing = *found;
    refusing->BringToFront();
    refusing->CommitEdit(); // says why once more, now that it can be seen
    return false;
}

bool TViewManager::IsLocked() const
{
    return std::any_of(
        m_views.begin(), m_views.end(), [](const IView *view) { return view->HasOption(ViewOption::LockedForExport); });
}

template<class Test> void TViewManager::closeViews(Test test)
{
    for (IView *view : newestFirst()) {
        if (!isOpen(view) || !test(*view))
            continue;
        view->endEdit();
        if (isOpen(view) && ViewClosing(*view))
            view->DeleteView();
    }
}

void TViewManager::CloseItemViews(const TVyrItem *item, int kind)
{
    closeViews([&](const IView &view) {
        return (kind == 0 || view.ViewKind() == kind) && (item ? view.GetViewItem() == item : kind != 0);
    });
}

void TViewManager::CloseNonEditableViews()
{
    closeViews([](const IView &view) { return !view.IsEditable(); });
}

bool TViewManager::IsItemUsedInCharts(const TVyrItem &item) const
{
    return std::ranges::any_of(m_views, [&item](IView *view) {
        std::vector<TVyrItem *> shown;
        if (view->ViewKind() == View::Chart)
            SendCommand(view, {.id = Vm::GetViewItems, .arg = &shown});
        return std::ranges::count(shown, &item) > 0;
    });
}

bool TViewManager::CanChartActiveView() const { return LastView() && LastView()->CanShowGraphic(); }
bool TViewManager::CanExportActiveViewToWord() const
{
    const IView *view = LastView();
    return view
        && !isAnyOf(view,
            {View::FinancialSummary, View::ShortSummary, View::InvestmentSummary, View::AnalysisReport,
                View::AnalysisConclusion})
        && view->CanExport();
}
bool TViewManager::CanExportActiveViewToExcel() const { return LastView() && CanExportToExcel(*LastView()); }
bool TViewManager::CanExportToExcel(const IView &view)
{
    return !isAnyOf(&view,
               {View::FinancialSummary, View::ShortSummary, View::AnalysisReport, View::AnalysisConclusion,
                   View::ProblemsOfAnalysis, View::Problems})
        && view.CanExport();
}
bool TViewManager::ActiveViewHasCommand() const { return LastView() && LastView()->HasViewCommand(); }
void TViewManager::RunActiveViewCommand()
{
    if (ActiveViewHasCommand())
        LastView()->RunViewCommand();
}
