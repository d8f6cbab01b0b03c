#pragma once

#include "documents/ExportProgress.h"

#include <QDialog>

class QLabel;
class QProgressBar;

// Shows the progress of writing a document, with a button to cancel.
class TProgressDlg : public QDialog, public ExportProgress {
public:
    TProgressDlg(int sections, QWidget *parent);
    ~TProgressDlg() override;

    // Each throws ERTFException when the user has stopped.
    void beginSection(const QString &caption, int items) override;
    void itemWritten() override;
    void endSection() override;

private:
    void letUserAct();

    QLabel *m_title;
    QProgressBar *m_items, *m_sections;
};
