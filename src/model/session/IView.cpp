#include "IView.h"

#include "ViewManager.h"

IView::~IView()
{
    if (m_link)
        m_link->DetachView(*this);
}

void IView::SetOption(ViewOption option, bool on)
{
    if (HasOption(option) == on)
        return;
    m_options.set(std::size_t(option), on);
    OptionsChanged();
}

bool IView::IsHiddenView() const { return m_link && m_link->HiddenMode && !HasOption(ViewOption::NeverHidden); }

void IView::endEdit()
{
    if (!CommitEdit())
        DiscardEdit();
}
