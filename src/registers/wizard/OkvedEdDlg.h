#pragma once

#include "registers/enterprises/OKONXEdDlg.h"

#include <optional>

// The wizard's picker. It reads a classifier itself and starts at the first code that begins like the given one.
class TOkvedEdDlg final : public TOKONXEdDlg {
public:
    // Nothing: cancelled. Throws Error when the classifier can't be read.
    static std::optional<Classifier::Entry> Execute(Classifier::Kind kind, const QString &code, QWidget *parent);

private:
    using TOKONXEdDlg::TOKONXEdDlg;
};
