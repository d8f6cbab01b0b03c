#include "FedImport.h"

#include "FedHead.h"
#include "Importers.h"

#include "base/Shell.h"
#include "model/session/ProjectManager.h"

#include <QScopeGuard>

namespace {

TProject *importLoadedFile(TProjectManager &manager, TFEDFile &file, ImportDialogs &dialogs)
{
    ProjectCreateStruct wishes = ReadFEDHead(file);
    if (!dialogs.AskImportVariantName(wishes))
        return nullptr;
    TProject *const project =
        manager.CreateProjectFromParams(wishes, [&file](TProject &made) { fillFromFedFile(made, file); });
    if (file.protocol.ErrorCount() == 0 || dialogs.ShowImportProtocol(file.protocol.Errors(), project != nullptr))
        return project;
    if (project) {
        project->SetDataChanged(false);
        manager.CloseProject(*project);
    }
    return nullptr;
}

TFEDFile loadWaiting(IShell &shell, const QString &fileName)
{
    const IShell::Wait wait(shell);
    return LoadFEDFile(fileName);
}

} // namespace

TProject *ImportFromFedFile(TProjectManager &manager, const QString &fileName, ImportDialogs &dialogs)
{
    try {
        TFEDFile file = loadWaiting(manager.shell(), fileName);
        const auto clearStatus = qScopeGuard([&manager] { manager.Notify({}); });
        return importLoadedFile(manager, file, dialogs);
    } catch (const Error &error) {
        manager.shell().ShowError(error.text());
        return nullptr;
    }
}

void fillFromFedFile(TProject &project, TFEDFile &file)
{
    ImportBalanceAndReport(project, file);
    ImportCashFlows(project, file);
    ImportActivityData(project, file);
}

QString protocolText(const QStringList &errors)
{
    QString text = QStringLiteral("    ПРОТОКОЛ ИМПОРТА ДАННЫХ БУХГАЛТЕРСКО-ЭКОНОМИЧЕСКОЙ ОТЧЕТНОСТИ\n\n"
                                  "  В процессе импорта данных обнаружены следующие ошибки:\n");
    int number = 0;
    for (const QString &error : errors)
        text += QStringLiteral("%1. %2\n").arg(QString::number(++number), error);
    return text;
}
