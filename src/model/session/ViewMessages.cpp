#include "ProjectManager.h"
#include "ViewKinds.h"

void TViewManager::makeFirst()
{
    if (m_views.empty()) {
        IView *const view = create(DefaultViewKind(), WhyNot::Kept);
        if (view && m_defaultKind != 0)
            view->SetViewBounds(m_lastBounds);
    }
    for (IView *view : std::vector(m_views))
        view->BringToFront();
}

bool TViewManager::handle(VmMessage &message)
{
    switch (message.id) {
    case Vm::ShowView: message.result = message.sub == View::Chart ? ShowGraphic() : ShowView(message.sub); return true;
    case Vm::ShowItemView:
        if (auto *item = dynamic_cast<TVyrItem *>(message.object<TVyrObject>()))
            message.result = ShowItemView(message.sub, *item);
        return true;
    case Vm::MakeFirst: makeFirst(); return true;
    case Vm::LookUpChanged:
    case Vm::FactProjectsChanged:
        SendCommand(m_project.get(), message);
        PostToViews(message);
        return true;
    case Vm::ActiveFactorChanged:
    case Vm::Family139Command: PostToViews(message); return true;
    case Vm::ScaleChanged:
        for (const TFamily *family : m_project->families()) {
            if (family->GetFamilyNo() >= Family::PlannedPayments) {
                RecalcProject(family->GetFamilyNo(), 1);
                break;
            }
        }
        PostToViews(message);
        return true;
    case Vm::RefreshViews:
        m_owner.postToMainWindow(Vm::ProjectActivated);
        PostToViews(message);
        return true;
    case Vm::SetModified:
        m_project->SetDataChanged(true);
        InvalidateViews();
        return true;
    case Vm::ForwardAndInvalidate:
    case Vm::ForwardAndInvalidate2:
        defaultHandler(message);
        InvalidateViews();
        return true;
    case Vm::BeforeActivityView: return true;
    default: return false;
    }
}

void TViewManager::defaultHandler(VmMessage &message)
{
    VmMessage offered = message; // what a window answers stays among the windows
    for (IView *view : newestFirst()) {
        if (!isOpen(view))
            continue;
        offered.result = SendCommand(view, offered);
        if (offered.isAnswered())
            return;
    }
}

void ReattachViews(TViewManager &from, TViewManager &to)
{
    const std::vector<IView *> views(from.views().begin(), from.views().end());
    for (IView *view : views) {
        const TVyrItem *const item = view->GetViewItem();
        TVyrItem *const same = item ? to.Project().findRow(item->id().in(item->GetFamily()->GetFamilyNo())) : nullptr;
        if (item && !same) { // its row is gone
            from.DetachView(*view);
            view->DeleteView();
            continue;
        }
        view->SetOption(ViewOption::PaintingSuspended, true);
        from.DetachView(*view);
        to.AttachView(*view);
        if (same)
            view->SetViewItem(*same);
    }
    for (IView *view : to.views())
        view->SetOption(ViewOption::PaintingSuspended, false);
    SendCommand(&to, {.id = Vm::UpdateView}); // other rows, periods or money unit
    SendCommand(&to, {.id = Vm::UpdateCaption});
    to.InvalidateViews();
}
