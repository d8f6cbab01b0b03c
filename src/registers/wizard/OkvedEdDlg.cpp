#include "OkvedEdDlg.h"

std::optional<Classifier::Entry> TOkvedEdDlg::Execute(Classifier::Kind kind, const QString &code, QWidget *parent)
{
    const Classifier classifier = Classifier::readFixedWidth(kind);
    TOkvedEdDlg dialog(classifier, parent);
    dialog.m_list->setCurrent(classifier.findBeginning(code.trimmed()));
    if (!dialog.run())
        return std::nullopt;
    return classifier.entries()[std::size_t(dialog.m_list->current())];
}
