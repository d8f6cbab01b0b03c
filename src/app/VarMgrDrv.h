#pragma once

#include "base/libraries/VariantWizard.h"

// Runs the wizard of variants, the library Quillon. True: confirmed, and the record holds what the user wants. Throws
// Error.
bool runVariantWizard(ProjectCreateStruct &record, WizardMode mode, QWidget *mainWindow);
