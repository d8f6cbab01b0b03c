#pragma once

#include "ExportSettings.h"

#include "ui/views/PrimaryForm.h"
#include "widgets/Dialog.h"

// Non-modal dialog for the export of the active window and for what all exports share. Every edit holds at once, so
// that it can be tried while the dialog is open; Cancel takes them all back.
class TTuneWordExportDlg final : public Dialog {
public:
    explicit TTuneWordExportDlg(QWidget *parent);

    void start(const TViewManager &views); // reads the settings and shows itself
    void SetViewParams(const TViewManager *views); // follows the active window; hides when no variant is open

private:
    enum Orientation { Automatic, Portrait, Landscape };
    struct Table { // a page of a window, as far as this dialog knows it
        int viewKind = 0;
        QString name = {};
        ExportChoices choices = {};
        bool operator==(const Table &) const = default;
    };
    struct Replaced {
        int viewKind, page;
        TVWParams params;
    };

    QList<Fields *> addPage(const QString &caption, int columns);
    void addCommonPage();
    void addHeaderPage();
    void fillTablePage();
    void saveCommon();
    void saveTable();

    void updateControls() override;
    bool mayClose(bool confirmed) override;

    QTabWidget *const m_pages;
    QWidget *const m_tablePage;
    Fields *m_tableFields = nullptr;
    QWidget *m_title = nullptr;

    ExportSettings m_common;
    Fixed m_left, m_right, m_top, m_bottom;
    std::optional<Table> m_table;
    int m_orientation = Portrait, m_columnsPerPage = 0;
    QList<bool> m_kept;

    // What Cancel brings back
    ExportSettings m_commonBefore;
    std::vector<Replaced> m_replaced; // oldest first
};
