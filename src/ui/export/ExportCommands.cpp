#include "ExportCommands.h"

#include "ExportSettings.h"
#include "ExportTables.h"

#include "base/files/SafeFile.h"
#include "base/libraries/EntryPoint.h"
#include "base/settings/IniFile.h"
#include "base/settings/SettingsFolder.h"
#include "documents/WriterLibrary.h"
#include "documents/docdialogs/FilteredTSaveDialog.h"
#include "documents/docdialogs/RewriteDlg.h"
#include "model/session/ViewManager.h"
#include "printout/ToDocument.h"
#include "printout/ToTextFile.h"
#include "printout/ToWorkbook.h"
#include "ui/views/PrimaryForm.h"
#include "widgets/MsgUtils.h"
#include "widgets/OpenFile.h"

#include <QFileInfo>
#include <QProgressDialog>
#include <QScopeGuard>

#include <functional>

using namespace Qt::StringLiterals;

namespace {

// A kind of file to export to, and the setting that remembers its folder.
struct FileKind {
    QString caption;
    QStringList filters;
    QString section = u"EXPORT"_s, folderKey = u"Work Directory"_s;
    int helpTopic = 0;
};

bool hasSuffix(const QString &file, QStringView start)
{
    return QFileInfo(file).suffix().startsWith(start, Qt::CaseInsensitive);
}

// Asks for a name and, if the file is there, what to do with it. With showHeader that question has one more switch.
std::optional<TRTFExportFile> chooseTarget(const FileKind &kind, QWidget *window, bool *showHeader = nullptr)
{
    const QString folder = IniFile(SettingsIniPath()).text(kind.section, kind.folderKey);
    TFilteredTSaveDialog dialog(kind.caption, folder, kind.filters, window);
    offerHelp(dialog, kind.helpTopic);
    const QString file = dialog.ask();
    if (file.isEmpty())
        return std::nullopt;
    storeSettings(SettingsIniPath(),
        [&](IniFile &settings) { settings.set(kind.section, kind.folderKey, QFileInfo(file).absolutePath()); });
    std::optional choice = TRewriteDlg::Overwrite;
    if (QFile::exists(file))
        choice = TRewriteDlg(file, showHeader && hasSuffix(file, u"rtf"), window, showHeader).ask();
    if (!choice)
        return std::nullopt;
    if (const QString why = SafeFile::whyNotReplaceable(file); !why.isEmpty())
        throw Error(why);
    return TRTFExportFile{file, choice == TRewriteDlg::Append ? TRTFExportFile::Append : TRTFExportFile::Overwrite};
}

Ref<IRTFExport> GetRTFExportManager(const TRTFExportFile &file, QWidget *window)
{
    const bool isRtfWriter = hasSuffix(file.FileName, u"rtf") || hasSuffix(file.FileName, u"htm");
    const TRTFExportParams params{window, SettingsIniPath(), file};
    Ref<IRTFExport> document;
    entryPoint<decltype(GetRTFExport)>(isRtfWriter ? u"Solvane"_s : u"Wexmara"_s, "GetRTFExport")(&params, &document);
    if (!document)
        throw Error(u"Ошибка получения менеджера экспорта"_s);
    return document;
}

void FinishRTFExport(IRTFExport &document, const ExportSettings &settings)
{
    document.SetShowHeader(settings.showHeader);
    document.SetOpenAfter(settings.openAfter);
    if (document.Execute() == IRTFExport::Failed)
        throw Error(u"Экспорт в RTF закончился с ошибками"_s);
}

// Stores what is being typed, and asks the register whether the enterprise is still the same: somebody else may sign.
bool prepare(TViewManager &views)
{
    if (!views.CommitEdits())
        return false;
    views.Project().LoadOrgRecord();
    return true;
}

std::vector<TPrimaryForm *> workbookViews(const TViewManager &views)
{
    std::vector<TPrimaryForm *> forms;
    for (IView *view : views.views()) {
        if (auto *form = dynamic_cast<TPrimaryForm *>(view); form && TViewManager::CanExportToExcel(*form))
            forms.push_back(form);
    }
    return forms;
}

bool hasExport(const TPrimaryForm &form, ExportTarget target)
{
    const QString why = form.whyNoExport(target);
    if (!why.isEmpty())
        ShowInfo(why);
    return why.isEmpty();
}

bool isTooWide(const Printout &printout)
{
    constexpr int MostSheetColumns = 255;
    return std::any_of(printout.tables.begin(), printout.tables.end(),
        [](const PrintTable &table) { return table.columnCount() > MostSheetColumns; });
}

// The sheets of these windows, without those that a spreadsheet can't hold: the user is told their names.
std::vector<Printout> sheetsOf(const std::vector<TPrimaryForm *> &forms, ExportTarget target, QWidget *window)
{
    const auto lock = [&forms](bool on) {
        for (TPrimaryForm *form : forms)
            form->SetOption(ViewOption::LockedForExport, on);
    };
    lock(true);
    const auto unlock = qScopeGuard([&lock] { lock(false); });
    QProgressDialog wait({}, {}, 0, int(forms.size()), window);
    wait.setWindowTitle(u"Экспорт в MS Excel"_s);
    wait.setWindowModality(Qt::ApplicationModal);

    std::vector<Printout> sheets;
    std::vector<std::function<void()>> messages; // the progress window would cover them, so they wait until it has gone
    QStringList tooWide;
    int done = 0;
    for (const TPrimaryForm *form : forms) {
        wait.setLabelText(form->GetViewName().toHtmlEscaped());
        wait.setValue(done++);
        if (const QString why = form->whyNoExport(target); !why.isEmpty()) {
            messages.emplace_back([why] { ShowInfo(why); });
            continue;
        }
        std::vector<Printout> own;
        try {
            own = form->printouts(target);
        } catch (...) { // a table that fails does not stop the others
            messages.emplace_back(
                [failure = std::current_exception()] { guarded([&] { std::rethrow_exception(failure); }); });
        }
        if (std::any_of(own.begin(), own.end(), isTooWide))
            tooWide += form->GetViewName();
        else
            std::move(own.begin(), own.end(), std::back_inserter(sheets));
    }
    wait.reset();
    for (const auto &show : messages)
        show();
    if (!tooWide.isEmpty())
        ShowXLExceedDlg(tooWide);
    return sheets;
}

std::vector<Printout> documentsAsShown(TPrimaryForm &view)
{
    view.SetOption(ViewOption::NeverHidden, true);
    const auto restore = qScopeGuard([&view] { view.SetOption(ViewOption::NeverHidden, false); });
    return view.printouts(ExportTarget::Document);
}

} // namespace

void ExportActiveViewToDocument(TViewManager &views)
{
    auto *view = dynamic_cast<TPrimaryForm *>(views.LastView());
    if (!view || !prepare(views) || !hasExport(*view, ExportTarget::Document))
        return;
    const FileKind documents{
        u"Записать экспорт в ..."_s, {u"DocX файлы (*.docx)"_s, u"RTF файлы (*.rtf)"_s, u"HTML файлы (*.htm)"_s}};
    ExportSettings settings = ExportSettings::Load();
    const std::optional<TRTFExportFile> target = chooseTarget(documents, view->window(), &settings.showHeader);
    if (!target)
        return;
    const Ref<IRTFExport> document = GetRTFExportManager(*target, view->window());
    for (const Printout &printout : documentsAsShown(*view))
        ExportToDocument(*document, printout, settings.print());
    FinishRTFExport(*document, settings);
}

void ExportViewsToExcel(TViewManager &views)
{
    auto *active = dynamic_cast<TPrimaryForm *>(views.LastView());
    if (!active || !prepare(views))
        return;
    const ExportSettings settings = ExportSettings::Load();
    const bool isAlone = settings.workbookKind == ExportSettings::ActiveView;
    const ExportTarget workbook = isAlone ? ExportTarget::OwnWorkbook : ExportTarget::Workbook;
    const std::vector<TPrimaryForm *> forms =
        isAlone ? std::vector{active} : SelectTablesForExcel(workbookViews(views), active->window());
    const std::vector<Printout> sheets =
        forms.empty() ? std::vector<Printout>() : sheetsOf(forms, workbook, active->window());
    if (sheets.empty())
        return;
    const std::optional<TRTFExportFile> target =
        chooseTarget({u"Экспорт в MS Excel"_s, {u"Книга Excel (*.xlsx)"_s}}, active->window());
    if (!target)
        return;
    {
        const IShell::Wait wait(active->shell());
        ExportToWorkbook(target->FileName, sheets, settings.print());
    }
    if (settings.openAfter)
        openFile(target->FileName);
}

void ExportViewToTextFile(TPrimaryForm &view)
{
    if (!prepare(*view.ViewLink()))
        return;
    constexpr int HelpOnTextFiles = 80618;
    const FileKind texts{u"Экспорт в текстовый файл"_s, {u"Текстовые файлы (*.txt)"_s}, u"Text Settings"_s,
        u"LastDirectory"_s, HelpOnTextFiles};
    if (const std::optional<TRTFExportFile> target = chooseTarget(texts, view.window()))
        ExportToTextFile(target->FileName, view.printouts(ExportTarget::TextFile).front());
}
