#pragma once

#include "widgets/Dialog.h"

#include <optional>

// Asks whether to overwrite an existing file or append to it.
class TRewriteDlg : public Dialog {
public:
    enum Choice { Overwrite = 1, Append = 2 };

    // With showHeader it also asks for the document's header.
    TRewriteDlg(const QString &file, bool canAppend, QWidget *parent, bool *showHeader = nullptr);

    std::optional<Choice> ask(); // nothing: cancelled

private:
    int m_choice = Overwrite;
};
