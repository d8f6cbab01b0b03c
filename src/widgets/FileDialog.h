#pragma once

#include <QFileDialog>
#include <QLineEdit>

// Asks for a file, which exists unless the mode is changed. It has the name that was typed, also with quotes: Qt takes
// them for the marks of several names.
class FileDialog : public QFileDialog {
public:
    explicit FileDialog(
        QWidget *parent, const QString &title = {}, const QString &folder = {}, const QString &filter = {});

    QString ask(); // empty: cancelled

protected:
    void accept() override;

private:
    bool hasQuotes() const { return m_name && m_name->text().contains(u'"'); }
    QString quotedPath() const;

    QLineEdit *const m_name; // none where the desktop has a dialog of its own
};
