#pragma once

#include "model/variant/Messages.h"

#include <QRect>
#include <QString>

#include <bitset>
#include <memory>

class TGraphicReflexList;
class TViewManager;
class TVyrItem;

enum class ViewOption : std::uint8_t {
    Closing = 0,
    NeedsUpdate = 1,
    PaintingSuspended = 2,
    NeverHidden = 3,
    DrawingSuspended = 4,
    ClearingMarks = 5,
    ReadOnly = 6,
    LockedForExport = 8,
};

// What the view manager asks of a window that shows a variant's data. The window reaches its variant through the
// manager alone.
class IView : public MessageWindow {
public:
    IView(TViewManager &link, int viewKind) : m_link(&link), m_viewKind(viewKind) { }
    ~IView() override; // detaches from its manager

    TViewManager *ViewLink() const { return m_link; } // null once it is closing
    int ViewKind() const { return m_viewKind; }
    bool HasOption(ViewOption option) const { return m_options[std::size_t(option)]; }
    void SetOption(ViewOption option, bool on);
    bool IsHiddenView() const; // made only to be exported

    // The window
    virtual QString GetViewName() const = 0; // without the variant's name
    virtual QRect ViewBounds() const = 0; // empty: it fills the main window
    virtual void SetViewBounds(const QRect &bounds) = 0;
    virtual int ShownPeriod() const { return 1; } // of a window that shows one at a time
    virtual void ShowPeriod(int) { }
    virtual void BringToFront() = 0; // also restores a minimised window
    virtual void InvalidateView() = 0; // repaints after values have changed
    virtual bool CommitEdit() { return true; } // stores the open cell editor; false: refused, and it stays open
    virtual void DiscardEdit() { } // a refused text goes
    void endEdit(); // before it must close, so no refusal counts
    virtual void DeleteView() = 0; // destroys the window without asking

    // Contents
    virtual bool IsEditable() const { return false; }
    virtual bool IsAuxiliary() const { return false; } // not reopened with its variant
    virtual TVyrItem *GetViewItem() const { return nullptr; } // of a window that is bound to one row
    virtual void SetViewItem(TVyrItem &) { }

    // For the commands of the main window
    virtual bool CanShowGraphic() const { return false; }
    virtual std::shared_ptr<TGraphicReflexList> GetGraphicReflectors() { return {}; } // nothing is marked: none
    virtual void ClearMarks() { }
    virtual bool CanExport() const { return true; }
    virtual bool HasViewCommand() const { return false; }
    virtual void RunViewCommand() { }

protected:
    virtual void OptionsChanged() { }

private:
    friend class TViewManager;

    TViewManager *m_link;
    const int m_viewKind;
    std::bitset<16> m_options;
};
