#pragma once

#include <cstdint>
#include <variant>
#include <vector>

class IView;
class TVyrItem;
class TVyrObject;
struct ProjectCreateStruct;

// Messages between variants, families, windows and the main window. Each comment names what `sub` and `arg` carry and,
// after the colon, who handles the message.
enum class Vm : std::uint16_t {
    GetProjectValue = 45258, // 7: variant answers its last period
    ShowView = 45260, // view kind: view manager answers the window
    ActiveFactorChanged = 45262, // family number: view manager, windows
    ProjectDeleted = 45272, // creation record: manager, variants
    RemoveMarkedProjects = 45273,
    ProjectClosing = 45275, // variant
    MakeFirst = 45276, // view manager brings its windows to the front
    LookUpChanged = 45277, // view manager, variant, windows: other periods are shown
    LookUpBoundsChanged = 45278, // variant: manager
    UpdateView = 45279, // the window that caused it: windows take their rows anew
    UpdateGrid = 45280, // manager, windows: other values or decimals
    ShowItemView = 45281, // view kind, row: view manager answers the window
    ProjectScaleChanged = 45284, // variant: manager
    ScaleChanged = 45285, // variant: manager, view manager, windows
    UpdateCaption = 45286, // windows: the variant has another name
    ProjectActivated = 45287, // main window: problems of the current variant
    ViewAttached = 45292, // window
    LookUpApplied = 45293,
    RebuildViews = 45294, // view kind: manager, windows
    EditedByOther = 45297, // flag: variant
    PartnersChanged = 45303, // partners family
    ResourceChanged = 45304, // resource: windows bound to it
    PeriodWindowMoved = 45306, // main window
    RefreshViews = 45307, // the window that caused it: view manager, windows
    ForwardAndInvalidate = 45313,
    ForwardAndInvalidate2 = 45315,
    AutoPrognose = 45318, // group: a family with payment terms
    SetPercentMode = 45319, // flag, group: partners family
    FamilyChanged = 45320, // family number: variant, manager, windows of that family
    ProjectParamsChanged = 45321, // variant brings its families in line with its description
    GetColumnsPerPage = 45322, // window answers how many its export puts on a page
    GlobalFamilyCommand1 = 45323,
    GlobalFamilyCommand2 = 45324,
    ExportKindChanged = 45326, // main window
    GetColCount = 45327, // window answers the number of columns of its table
    ProblemsChanged = 45328, // manager, windows
    UpdateCaption2 = 45329, // windows
    PartnerChanged = 45330, // row: variant, manager
    SetExportLock = 45331, // flag: windows
    FactProjectsChanged = 45333, // manager, view managers of fact variants
    OptionChanged1 = 45335, // variant: manager, windows
    OptionChanged2 = 45336, // variant: manager, windows
    SetModified = 45341, // view manager
    Family139Command = 45346, // manager, variant, windows
    GetViewItems = 45349, // list: window fills it with the rows that it shows, each once
    GlobalFamilyCommand3 = 45356,
    SetInputItem = 45357, // row: its statement; with the code of an edition instead: the cash-flow report
    RecentListChanged = 45360, // main window
    RemoveMarkedRows = 45361, // the cash-flow report
    BeforeActivityView = 45456, // view manager
};

// The argument or result of a message.
using Arg =
    std::variant<std::monostate, int, TVyrObject *, IView *, const ProjectCreateStruct *, std::vector<TVyrItem *> *>;

struct VmMessage {
    Vm id;
    int sub = 0;
    Arg arg = {};
    Arg result = {};

    template<class T> T *object() const // null if the argument is of another type
    {
        T *const *found = std::get_if<T *>(&arg);
        return found ? *found : nullptr;
    }
    bool isAnswered() const; // true if the result is an object or a number other than 0
};

// Receives messages. What no class handles goes on to the default handler.
class CommandTarget {
public:
    virtual ~CommandTarget() = default;
    virtual bool handle(VmMessage &) { return false; } // returns false for unknown messages
    virtual void defaultHandler(VmMessage &) { }
};

Arg SendCommand(CommandTarget *target, VmMessage message); // synchronous; a null target gives an empty result

// A window that also accepts posted messages. They arrive in order and are dropped if the window is destroyed first.
class MessageWindow : public CommandTarget {
public:
    virtual void post(const VmMessage &message) = 0;
};
