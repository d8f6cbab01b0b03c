#pragma once

#include "VariantFolder.h"
#include "ViewManager.h"
#include "model/variant/VariantHost.h"

#include "model/objects/GlobalInfo.h"

// The open variants of the program; the last one is current. Makes, opens, saves and closes them.
// What goes wrong is told to the user; then the answer is none or false, and every other variant and file is as it was.
class TProjectManager final : public VariantHost {
public:
    TProjectManager(IShell &shell, const QString &variantFolder, const QString &templateFolder); // reads the settings
    ~TProjectManager() override; // writes them
    void LoadGlobalInfo(); // InputGlobalInfo.MNG; throws Error

    // Open variants
    int Count() const { return int(m_views.size()); }
    TViewManager *GetViewManagers(int index) const; // nothing: out of range
    TProject *GetProjects(int index) const;
    TViewManager *CurrentViewManager() const { return GetViewManagers(Count() - 1); }
    TProject *GetCurrentProject() const { return GetProjects(Count() - 1); }
    TViewManager *ViewManagerOf(const TProject &project) const;
    TProject *FindProject(int varNum) const;
    void ActivateProject(const TProject &project);
    QString CurrentTitle() const;
    QString DefaultTitle; // when no variant is open

    // A variant's life. Those that open one show its windows too.
    TProject *CreateProjectFromParams(const ProjectCreateStruct &wishes,
        const std::function<void(TProject &)> &fill = {}); // fill: an import's values
    TProject *OpenVariant(int varNum); // an open one becomes current
    TProject *ChangeVariantParams(TProject &project, const ProjectCreateStruct &changed); // the old one is gone then
    using Link = std::function<bool(TProject &, ProjectCreateStruct &)>;
    TProject *LoadProjectFromFile(const QString &fileName, const Link &chooseEnterprise); // it becomes a new variant
    bool SaveProjectToFile(TProject &project, const QString &fileName); // a copy: the variant stays unsaved
    bool SaveProject(TProject &project); // into the folder of variants
    bool SaveAsNewVariant(TProject &project, const QString &prjName);
    bool SaveAll();
    std::function<std::optional<QString>(const QString &)> askVariantName; // for a new variant; none: cancelled
    bool DeleteVariant(int varNum); // with all that is kept of it; closes it without a question

    // Closing asks about unsaved data
    bool CloseQuery(); // of all, before the program ends; until then nothing is lost
    bool CloseProject(TProject &project);
    bool CloseCurrentProject() { return Count() == 0 || CloseProject(*GetCurrentProject()); }
    void CloseAllProjects(bool clean); // clean: CloseQuery has asked
    bool IsCurrentEditable() const { return Count() > 0 && !GetCurrentProject()->readOnly; }

    // Windows
    void ShowView(int kind); // of the current variant; 0: nothing
    void SelectionChanged() const;
    std::function<void()> OnManagerChanged; // another current variant or window, other marks: commands look anew
    MessageWindow *MainWindow = nullptr;

    // Of the program
    std::optional<int> GetEntNum() const; // of the current variant, else the one chosen last
    std::optional<int> LastEnterprise;
    void SetFinYear_360(bool on);
    void SetOnlyInput(bool on); // closes the current variant's windows that only show
    VariantFolder &Variants() { return m_folder; }

    // VariantHost
    IShell &shell() const override { return m_shell; }
    TFamily *globalFamily(int number) const override { return m_info.families->family(number); }
    int GetDateId(QDate date) const override { return m_info.editions.IndexOfDate(date); }
    bool GetFinYear_360() const override { return m_finYear360; }
    bool GetEnterpriseInfo(TOrgInfoRec &record) const override { return askRegister(record); }
    QString GetProjectDocumentName(int varNum) const override { return m_folder.document(varNum); }
    QString ChooseDocumentFileName(const QString &name) const override;
    std::function<bool(TOrgInfoRec &)> askRegister; // the library, unless somebody else knows better

    bool handle(VmMessage &message) override;

private:
    friend class TViewManager;

    bool makeCurrent(const TViewManager &views); // false: it was
    void postToMainWindow(Vm id) const;
    template<class Body>
    bool attempt(Body body, const char16_t *text = u"%1") const; // false: failed, and the user knows
    TProject *show(Owned<TProject> project); // joins the open ones, with the windows it had
    bool mayClose(TViewManager &views);
    void close(const TViewManager &views);
    int newNumber() const;
    void write(TProject &project, std::optional<int> varNum);
    bool store(TProject &project, std::optional<int> varNum); // no number: a new one
    QString templatePath(const ProjectCreateStruct &wishes) const;
    void keepAttachment(TProject &project) const;

    IShell &m_shell;
    VariantFolder m_folder;
    const QString m_templates;
    GlobalInfo m_info;
    bool m_finYear360 = true;
    std::vector<std::unique_ptr<TViewManager>> m_views; // each holds its variant
};

bool CallGetEnterpriseInfo(
    TOrgInfoRec &record); // asks the library of enterprises; throws Error when it can't be loaded
