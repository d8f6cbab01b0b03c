#pragma once

#include "ProjectCreateStruct.h"

#include <cstdint>

class QWidget;

// Information about the program that the wizard library gets first.
struct TTeskProjectInfoStruct {
    QWidget *AppHandle = nullptr; // owner of the dialogs
};

// An activity code, passed to and from the classifier dialog.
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

Q_DECL_EXPORT std::uint8_t SelectOkved(OkvedSelectBuffer *buffer); // needs no other call; 0: cancelled
}
