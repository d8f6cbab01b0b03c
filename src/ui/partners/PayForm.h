#pragma once

#include "ui/economy/IOEcoForm.h"

// A small window with the payments of one row. The next window that opens does not take its place and size.
class TfmPayForm : public TIOEcoForm {
public:
    using TIOEcoForm::TIOEcoForm;
};
