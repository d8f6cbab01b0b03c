#include "Command.h"

#include "Help.h"
#include "ImportCommand.h"
#include "MainPlanForm.h"
#include "ProblemsSetup.h"
#include "VariantCommands.h"

#include "model/names/Views.h"
#include "model/session/ProjectManager.h"
#include "ui/dialogs/UnitsGuideDlg.h"
#include "ui/export/ExportCommands.h"
#include "ui/partners/PartnerCommands.h"
#include "ui/views/PrimaryGridForm.h"
#include "widgets/MsgUtils.h"

#include <QMdiArea>
#include <QMdiSubWindow>

using namespace Qt::StringLiterals;

namespace {

using Form = TMainPlanForm;

bool hasVariant(const Form &form) { return form.manager().Count() > 0; }
bool isEditable(const Form &form) { return form.manager().IsCurrentEditable(); }
bool hasWindows(const Form &form) { return !form.area().subWindowList().isEmpty(); }

void saveAll(Form &form) { form.manager().SaveAll(); }
void closeVariant(Form &form) { form.manager().CloseCurrentProject(); }
void closeAll(Form &form) { form.manager().CloseAllProjects(false); }
void quit(Form &form) { form.end(); }

void setUpProblems(Form &form)
{
    TfmProblemsSetup dialog(problemsFilter(), &form);
    if (!dialog.run())
        return;
    problemsFilter() = dialog.filter();
    SendCommand(&form.manager(), {.id = Vm::ProblemsChanged});
    form.manager().SelectionChanged(); // their number is shown, too
}

TViewManager &views(const Form &form) { return *form.manager().CurrentViewManager(); }
bool canExportDocument(const Form &form) { return hasVariant(form) && views(form).CanExportActiveViewToWord(); }
bool canExportWorkbook(const Form &form) { return hasVariant(form) && views(form).CanExportActiveViewToExcel(); }
bool canExportText(const Form &form) { return hasVariant(form) && views(form).ActiveViewHasCommand(); }
void exportDocument(Form &form) { ExportActiveViewToDocument(views(form)); }
void exportWorkbook(Form &form) { ExportViewsToExcel(views(form)); }
void exportText(Form &form) { views(form).RunActiveViewCommand(); }
void setUpExport(Form &form) { form.ToggleWordExportDialog(); }

bool canChart(const Form &form) { return hasVariant(form) && views(form).CanChartActiveView(); }
void showChart(Form &form) { form.manager().ShowView(View::Chart); }

void toggleLookUp(Form &form) { form.ToggleLookUpDialog(); }

void showPartners(Form &form) { ShowCustomerInfo(form.manager().CurrentViewManager(), &form); }

void showUnitsGuide(Form &form) { UnitsGuideDlg::ShowGuide(unitsGuide(), &form); }

// Qt leaves the windows their size, so that their totals and scroll bars would be out of sight.
void cascade(Form &form)
{
    QMdiArea &area = form.area();
    area.cascadeSubWindows();
    for (QMdiSubWindow *window : area.subWindowList())
        window->setGeometry(window->geometry() & QRect({}, area.maximumViewportSize()));
}

void tile(Form &form) { form.area().tileSubWindows(); }

void closeWindow(Form &form) { form.area().closeActiveSubWindow(); }

void showContents(Form &) { showHelp(u"index"_s); }

void showWindowHelp(Form &form)
{
    const TViewManager *views = form.manager().CurrentViewManager();
    const IView *view = views ? views->LastView() : nullptr;
    const TProject *project = form.manager().GetCurrentProject();
    const auto *table = dynamic_cast<const TPrimaryGridForm *>(view);
    showHelp(QString::number(view ? GetViewHelpContext(view->ViewKind(), *project, table ? table->page() : 0) : 0));
}

void showAbout(Form &)
{
    shell().ask({.kind = IShell::Message::Kind::Plain,
        .text = u"Tarvik\n\nОтчетность и бизнес-планы предприятий"_s,
        .caption = u"О программе"_s});
}

} // namespace

std::vector<Command> programCommands()
{
    return {
        {"actNew", Menu::Variant, u"&Создать вариант...", CreateNewVariant, nullptr, QKeySequence::New, u"Создать"},
        {"actOpen", Menu::Variant, u"&Открыть вариант...", ShowVariantList, nullptr, QKeySequence::Open, u"Открыть"},
        {"actSave", Menu::Variant, u"Со&хранить", SaveCurrentVariant, isEditable, QKeySequence::Save, u"Сохранить",
            true},
        {"actSaveAs", Menu::Variant, u"Сохранить &как новый...", SaveVariantAsNew, hasVariant,
            Qt::CTRL | Qt::SHIFT | Qt::Key_S},
        {"actSaveAll", Menu::Variant, u"Сохранить &все", saveAll, hasVariant},
        {"actPlanInfo", Menu::Variant, u"Сведени&я о варианте...", ShowPlanInfo, hasVariant, Qt::CTRL | Qt::Key_I,
            nullptr, true},
        {"actParams", Menu::Variant, u"Ха&рактеристики варианта...", ChangeVariantParams, isEditable},
        {"actLoad", Menu::Variant, u"&Загрузить из файла...", LoadVariantFromFile, nullptr, {}, nullptr, true},
        {"actSaveToFile", Menu::Variant, u"Сохранить в &файл...", SaveVariantToFile, hasVariant},
        {"actImport", Menu::Variant, u"&Импорт бухгалтерской и экономической отчетности ...", ImportDataFile, nullptr,
            {}, nullptr, false, u"Импорт форм №1 и 2, структуры выручки и затрат из бухгалтерских систем"},
        {"actExportDocument", Menu::Variant, u"Экспорт в доку&мент...", exportDocument, canExportDocument, {}, nullptr,
            true},
        {"actExportExcel", Menu::Variant, u"Экс&порт в MS Excel...", exportWorkbook, canExportWorkbook},
        {"actExportText", Menu::Variant, u"Экспорт в &текстовый файл...", exportText, canExportText},
        {"actClose", Menu::Variant, u"Закр&ыть вариант", closeVariant, hasVariant, {}, nullptr, true},
        {"actCloseAll", Menu::Variant, u"Закрыть вс&е варианты", closeAll, hasVariant},
        {"actExit", Menu::Variant, u"Выхо&д", quit, nullptr, Qt::CTRL | Qt::Key_Q, nullptr, true},

        {"actEnterprises", Menu::Guides, u"&Предприятия...", RunEnterpriseManager},
        {"actPartners", Menu::Guides, u"&Контрагенты...", showPartners},
        {"actUnits", Menu::Guides, u"&Единицы измерения...", showUnitsGuide},

        {"actLookUp", Menu::Settings, u"&Параметры расчетов", toggleLookUp, hasVariant, Qt::CTRL | Qt::Key_P},
        {"actWordExport", Menu::Settings, u"&Экспорт таблицы в MS Office", setUpExport, hasVariant},
        {"actPolicy", Menu::Settings, u"Настройка элементов &учетной политики", ShowAccountingPolicyDialog, isEditable},
        {"actProblemsSetup", Menu::Settings, u"Настройка п&роблем...", setUpProblems},

        {"actCascade", Menu::Windows, u"&Каскадом", cascade, hasWindows},
        {"actTile", Menu::Windows, u"&Рядом", tile, hasWindows},
        {"actCloseWindow", Menu::Windows, u"&Закрыть окно", closeWindow, hasWindows, Qt::CTRL | Qt::Key_F4},

        {"actHelp", Menu::Help, u"&Содержание", showContents, nullptr, QKeySequence::HelpContents},
        {"actViewHelp", Menu::Help, u"Об этом &окне", showWindowHelp, hasWindows, Qt::CTRL | Qt::Key_F1},
        {"actAbout", Menu::Help, u"О &программе", showAbout, nullptr, {}, nullptr, true},

        {"actGraphic", Menu::None, u"График", showChart, canChart},
    };
}
