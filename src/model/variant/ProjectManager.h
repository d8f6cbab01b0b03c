#pragma once

#include "VariantFolder.h"
#include "VariantHost.h"
#include "ViewManager.h"

#include "base/ProjectCreateStruct.h"

#include <functional>
#include <optional>

// The open variants of the program; the last one is current. Makes, opens, saves and closes them.
// What goes wrong is told to the user; then the answer is none or false, and every other variant and file is as it was.
class TProjectManager final : public VariantHost {
public:
    explicit TProjectManager(IShell &shell);
    ~TProjectManager() override; // writes its settings

    // Open variants
    int Count() const { return int(m_views.size()); }
    TProject *GetProjects(int index) const;          // nothing: out of range
    TViewManager *GetViewManagers(int index) const;
    TProject *GetCurrentProject() const { return GetProjects(Count() - 1); }
    TViewManager *CurrentViewManager() const { return GetViewManagers(Count() - 1); }
    TViewManager *ViewManagerOf(const TProject &project) const;
    TProject *FindProject(int varNum) const;
    void ActivateProject(TProject &project);
    QString CurrentTitle() const;
    QString DefaultTitle;                            // when no variant is open

    // A variant's life
    using Fill = std::function<void(TProject &)>;
    TProject *CreateProjectFromParams(const ProjectCreateStruct &wishes, const Fill &fill = {}); // fill: an import's values
    TProject *OpenVariant(int varNum);               // an open one becomes current
    TProject *ChangeVariantParams(TProject &project, const ProjectCreateStruct &changed);
    using Link = std::function<bool(ProjectCreateStruct &)>;
    TProject *LoadProjectFromFile(const QString &fileName, const Link &linkToEnterprise); // it becomes a new variant
    bool SaveProjectToFile(TProject &project, const QString &fileName); // a copy
    bool SaveProject(TProject &project);             // into the folder of variants
    bool SaveAsNewVariant(TProject &project, const QString &prjName);
    bool SaveAll();
    bool DeleteVariant(int varNum);                  // closes it, removes all that is kept of it

    // Closing asks about unsaved data
    bool CloseQuery();
    bool CloseProject(TProject &project);
    bool CloseCurrentProject();
    bool CloseAllProjects(bool clean);               // clean: CloseQuery has asked
    bool CanSaveCurrent() const { return Count() > 0; }
    bool IsCurrentEditable() const;

    // Windows
    void ShowView(int kind);
    void SelectionChanged();
    std::function<void()> OnManagerChanged;          // another current variant or window, other marks: commands look anew
    MessageWindow *MainWindow = nullptr;

    // Enterprises and settings
    std::optional<int> GetEntNum() const;            // of the current variant, else the one chosen last
    std::optional<int> LastEnterprise;
    void SetFinYear_360(bool on);
    void SetOnlyInput(bool on);
    VariantFolder &Variants() { return m_folder; }

    // VariantHost
    IShell &shell() const override { return m_shell; }
    TFamily *globalFamily(int number) const override;
    int GetDateId(QDate date) const override;
    bool GetFinYear_360() const override;
    bool GetEnterpriseInfo(TOrgInfoRec &record) const override;
    QString GetProjectDocumentName(int varNum) const override;
    QString ChooseDocumentFileName(const QString &name) const override;

    bool handle(VmMessage &message) override;

private:
    friend class TViewManager;

    IShell &m_shell;
    VariantFolder m_folder;
    std::vector<std::unique_ptr<TViewManager>> m_views; // each holds its variant
};
