#pragma once

#include "FamilyManager.h"

#include "base/periods/FinCalendar.h"

// What all variants share, as the file InputGlobalInfo.MNG holds it.
struct GlobalInfo {
    Owned<TFamilyManager> families = makeOwned<TFamilyManager>();
    TFinCalendar editions; // of the statement forms

    using Progress = std::function<void(qint64 bytes)>; // those read since the last call
    void LoadFromFile(const QString &fileName, const Progress &progress = {}); // throws Error
    void SaveToFile(const QString &fileName) const;
};
