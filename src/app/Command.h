#pragma once

#include <QKeySequence>

#include <span>
#include <vector>

class TMainPlanForm;
class TProject;

enum class Menu { Variant, Statements, Economy, Opening, Plan, Guides, Settings, Windows, Help, None };

// A command of the main window: what it is called, where it stands, what it runs.
struct Command {
    using Run = void (*)(TMainPlanForm &);
    using Test = bool (*)(const TMainPlanForm &);

    const char *name; // object name of its QAction
    Menu menu;
    const char16_t *caption;
    Run run;
    Test enabled = nullptr; // null: always enabled
    QKeySequence keys = {};
    const char16_t *button = nullptr; // text of its tool bar button; null: no button
    bool opensGroup = false; // a separator stands above it
    const char16_t *hint = nullptr; // where the caption does not tell enough
};
std::vector<Command> programCommands();

// Opens a window of the current variant. Where the kind of window depends on the activity, each kind has a row.
struct ViewCommand {
    const char *name;
    Menu menu;
    int kind;
    unsigned facts, plans; // activities whose variants have it
    const char16_t *caption = nullptr; // null: the window's caption
    const char16_t *button = nullptr;
    QKeyCombination key = Qt::Key(0);

    bool isFor(bool isFact, int entType) const;
};
std::span<const ViewCommand> viewCommands();

// Asks for a window of the analysis programs. This program has none of them, so these commands stand in no menu.
struct AnalysisCommand {
    const char *name;
    int (*kind)(const TProject &project); // 0: this variant has no such window
};
std::span<const AnalysisCommand> analysisCommands();
