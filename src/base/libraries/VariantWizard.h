#pragma once

#include "ProjectCreateStruct.h"

#include <cstdint>

class QWidget;

// What the wizard is told about the program before anything else.
struct TTeskProjectInfoStruct {
    QWidget *AppHandle = nullptr; // owner of the dialogs
};

// One activity on its way to the classifier of activities and back.
struct OkvedSelectBuffer {
    QString Code = {}, Title = {};
};

enum class WizardMode : std::int32_t { Create = 0, Change = 1 };
enum class WizardResult : std::int32_t { Cancelled = -1, Created = 1, Changed = 2 };

// Exports of the library Quillon, called in this order. Read the record only after Created or Changed.
extern "C" {
Q_DECL_EXPORT std::uint8_t InitDLL(const TTeskProjectInfoStruct *program);
Q_DECL_EXPORT std::int32_t CreateAndShowWizard(ProjectCreateStruct *record, std::int32_t mode);
Q_DECL_EXPORT std::uint8_t DestroyWizard();

Q_DECL_EXPORT std::uint8_t SelectOkved(OkvedSelectBuffer *buffer); // stands alone; 0: nothing was chosen
}
