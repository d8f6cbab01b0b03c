#pragma once

#include "widgets/FileDialog.h"

// Asks for a file to write. Unless its name ends in one of the extensions offered, it gets that of the chosen type:
// a name may well hold a date with its dots.
class TFilteredTSaveDialog : public FileDialog {
public:
    // Each filter ends with its pattern: "RTF файлы (*.rtf)".
    TFilteredTSaveDialog(const QString &title, const QString &folder, const QStringList &filters, QWidget *parent);

    void propose(const QString &name);
    QString ask(); // whether to overwrite is asked elsewhere; empty: cancelled
    QString askToReplace(); // asks that too

private:
    QString withExtension(const QString &file) const;
};
