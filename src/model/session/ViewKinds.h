#pragma once

#include "base/Error.h"
#include "model/names/Views.h"

#include <memory>

class IShell;
class IView;
class TViewManager;
class TVyrItem;

QString viewCaption(int kind); // without blanks around it; empty for an unknown kind

class EViewRegistrationError : public Error {
public:
    using Error::Error;
};

// Thrown by a window that has nothing to show. The text is for the user.
class EReflexCrtError : public Error {
public:
    using Error::Error;
};

// The same where nothing is wrong: the user is informed instead of warned.
class EViewNotice : public EReflexCrtError {
public:
    using EReflexCrtError::EReflexCrtError;

    void show(IShell &shell) const;
};

using MakeView = IView *(*)(TViewManager &link, int kind, TVyrItem *item); // item: to which the window is bound

void RegisterViewClass(int kind, MakeView make); // if a kind is registered twice, the first wins
bool hasViewClass(int kind);
MakeView GetViewClass(int kind); // throws EViewRegistrationError

// FormCreate runs after construction and SetViewItem, so it can call overrides and knows its row.
template<class Form> void RegisterViewClass(int kind)
{
    RegisterViewClass(kind, [](TViewManager &link, int k, TVyrItem *item) -> IView * {
        auto form = std::make_unique<Form>(link, k);
        if (item)
            form->SetViewItem(*item);
        form->FormCreate();
        return form.release();
    });
}
