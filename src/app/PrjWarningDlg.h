#pragma once

#include "widgets/Dialog.h"

struct ProjectCreateStruct;

// Shows which enterprise a variant file names, before the user links it to one of the register.
class TPrjWarningDlg final : public Dialog {
public:
    TPrjWarningDlg(const ProjectCreateStruct &variant, QWidget *parent);
};
