#include "FilteredTSaveDialog.h"

TFilteredTSaveDialog::TFilteredTSaveDialog(
    const QString &title, const QString &folder, const QStringList &filters, QWidget *parent) :
    QFileDialog(parent, title, folder)
{
    setAcceptMode(AcceptSave);
    setFileMode(AnyFile);
    setOption(DontConfirmOverwrite);
    setNameFilters(filters);
    const auto follow = [this](const QString &filter) { setDefaultSuffix(filter.section(u'.', -1).remove(u')')); };
    connect(this, &QFileDialog::filterSelected, this, follow);
    follow(filters.value(0));
}

QString TFilteredTSaveDialog::ask() { return exec() == Accepted ? selectedFiles().value(0) : QString(); }
