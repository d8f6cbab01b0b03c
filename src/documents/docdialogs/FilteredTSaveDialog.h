#pragma once

#include <QFileDialog>

// Asks for a file to write. A name without an extension gets that of the chosen type; whether to overwrite is asked
// elsewhere.
class TFilteredTSaveDialog : public QFileDialog {
public:
    // Each filter ends with its pattern: "RTF файлы (*.rtf)".
    TFilteredTSaveDialog(const QString &title, const QString &folder, const QStringList &filters, QWidget *parent);

    QString ask(); // empty: cancelled
};
