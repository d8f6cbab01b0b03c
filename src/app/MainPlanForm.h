#pragma once

#include "model/variant/Messages.h"

#include <QMainWindow>

#include <functional>
#include <memory>

class CommandBars;
class PrecisionBar;
class QMdiArea;
class TLookUpDlg;
class TPrimaryForm;
class TProjectManager;
class TTuneWordExportDlg;

// The main window: its commands, and the windows of all open variants.
class TMainPlanForm final : public QMainWindow, public MessageWindow {
public:
    explicit TMainPlanForm(TProjectManager &manager);
    ~TMainPlanForm() override;

    TProjectManager &manager() const { return m_manager; }
    QMdiArea &area() const { return *m_area; }
    void run(const std::function<void()> &command); // of a menu or the tool bar; shows its errors
    bool end(); // asks about unsaved variants; false: the user stays
    void ToggleLookUpDialog();
    void ToggleWordExportDialog();

    // MessageWindow
    void post(const VmMessage &message) override;
    bool handle(VmMessage &message) override;

protected:
    void closeEvent(QCloseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void host(TPrimaryForm &form);
    void updateSoon(); // coalesces many changes into one update
    void update();
    void RefreshWordExportDialog();
    void listWindows();
    bool askToEnd();
    void restorePlace();
    QRect freeScreen() const;
    void savePlace() const;

    TProjectManager &m_manager;
    QMdiArea *m_area;
    PrecisionBar *m_precision;
    TLookUpDlg *m_lookUp;
    TTuneWordExportDlg *m_wordExport;
    std::unique_ptr<CommandBars> m_commands;
    bool m_updating = false;
    enum class Life { Working, Asking, Ending } m_life = Life::Working;
};
