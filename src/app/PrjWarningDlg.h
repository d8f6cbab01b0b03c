#pragma once

#include "widgets/Dialog.h"

struct ProjectCreateStruct;

// A variant from a file names an enterprise that the register may not know: tells which, before the user chooses.
class TPrjWarningDlg final : public Dialog {
public:
    TPrjWarningDlg(const ProjectCreateStruct &variant, QWidget *parent);
};
