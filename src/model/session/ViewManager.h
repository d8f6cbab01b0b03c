#pragma once

#include "IView.h"
#include "model/variant/Project.h"

#include <span>
#include <vector>

class TProjectManager;

// Holds one open variant with the windows that show it: opens them by kind, passes messages on, remembers which were
// open.
class TViewManager final : public CommandTarget {
public:
    TViewManager(TProjectManager &owner, Owned<TProject> project);
    ~TViewManager() override; // remembers the open windows and ends them, then the variant

    TProjectManager &Owner() const { return m_owner; }
    TProject &Project() const { return *m_project; }

    // Windows, the most recently active one last
    std::span<IView *const> views() const { return m_views; }
    IView *LastView() const; // the active one
    IView *FindView(int kind) const;
    void AttachView(IView &view);
    void DetachView(IView &view);
    void ViewActivated(IView &view); // its variant becomes the current one
    bool ViewClosing(IView &view); // called by the closing window; false: it must stay open
    void SelectionChanged(); // tells the main window to update its commands

    // Opening
    IView *ShowView(int kind); // an open one comes to the front
    IView *ShowItemView(int kind, TVyrItem &item); // one for each row
    IView *ShowGraphic(); // the chart of what is marked in the active window
    bool IsItemUsedInCharts(const TVyrItem &item) const; // an open chart shows it
    void RestoreOpenViews();
    void SaveOpenViews() const;
    int DefaultViewKind() const;
    std::shared_ptr<TGraphicReflexList> GraphicList; // for the chart window while it is being made
    bool HiddenMode = false; // windows are made, but not shown

    // Changing
    void RecalcProject(int family, int from);
    void InvalidateViews();
    void InvalidateViewKind(int kind);
    void SetActiveFactor(int family, int factor); // TProject::GetActiveFactor answers it
    void SetLookUp(const LookUpWindow &window); // other periods or another money unit in all windows
    void PostToViews(const VmMessage &message); // oldest first, handled later
    Arg PerformToViews(const VmMessage &message, int kind = 0); // sends to all, newest first; returns the last answer

    // Closing
    bool CommitEdits() const; // false: a value being typed was refused, and its window is in front
    bool IsLocked() const; // while windows are exported
    void CloseItemViews(const TVyrItem *item, int kind = 0); // before the row goes; no row: all of the kind
    void CloseNonEditableViews();

    // The active window
    bool CanChartActiveView() const;
    bool CanExportActiveViewToWord() const;
    bool CanExportActiveViewToExcel() const;
    static bool CanExportToExcel(const IView &view);
    bool ActiveViewHasCommand() const;
    void RunActiveViewCommand();

    bool handle(VmMessage &message) override;
    // Offers the message to the windows, newest first, until one answers. The answer is not passed back.
    void defaultHandler(VmMessage &message) override;

private:
    std::vector<IView *> newestFirst() const { return {m_views.rbegin(), m_views.rend()}; }
    bool isOpen(const IView *view) const; // a window may close others while all are visited
    template<class Visit> void forEachView(Visit visit) const; // oldest first
    template<class Test> void closeViews(Test test);
    enum class WhyNot { Told, Kept }; // whether the user is told that a window can't be opened
    IView *create(int kind, WhyNot whyNot, TVyrItem *item = nullptr);
    void makeFirst();
    bool mayTake(const QRect &bounds) const; // one of its windows

    TProjectManager &m_owner;
    Owned<TProject> m_project;
    std::vector<IView *> m_views;
    bool m_activating = false;
    int m_defaultKind = 0; // of the last closed window that can open by itself
    QRect m_lastBounds;
};

// Moves the windows to a variant that was rebuilt with other characteristics.
void ReattachViews(TViewManager &from, TViewManager &to);
