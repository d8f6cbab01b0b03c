#pragma once

#include "app/MainPlanForm.h"
#include "base/files/DataFolder.h"
#include "model/ModelClasses.h"
#include "model/session/ProjectManager.h"
#include "model/variant/VariantLife.h"
#include "ui/ViewClasses.h"
#include "widgets/MsgUtils.h"

#include <QAction>
#include <QCoreApplication>
#include <QDir>

#include <memory>

// The program in one process with its caller, on data and settings of their own.
class RunningProgram {
public:
    explicit RunningProgram(const QString &folder) : m_folder(folder)
    {
        static const bool once = (registerModelClasses(), registerViews(), true);
        static_cast<void>(once);
        QDir(folder).mkpath(QStringLiteral("Variants"));
        qputenv("TARVIK_DATA", QFile::encodeName(folder));
        qputenv("XDG_CONFIG_HOME", QFile::encodeName(folder + QStringLiteral("/settings")));
        start();
    }
    ~RunningProgram() { end(); }

    void start()
    {
        manager = std::make_unique<TProjectManager>(
            shell(), m_folder + QStringLiteral("/Variants"), dataFolder(QStringLiteral("Templates")));
        manager->LoadGlobalInfo();
        manager->Variants().restoreEnterprises();
        window = std::make_unique<TMainPlanForm>(*manager);
        window->show();
        QCoreApplication::processEvents();
    }
    void end()
    {
        manager->CloseAllProjects(true);
        window.reset();
        manager.reset();
    }

    void run(const char *command) // as its menu does
    {
        QCoreApplication::processEvents(); // which enable it
        for (QAction *action : window->findChildren<QAction *>(QLatin1String(command))) {
            if (action->isVisible() && action->isEnabled())
                action->trigger();
        }
        QCoreApplication::processEvents();
    }

    std::unique_ptr<TProjectManager> manager;
    std::unique_ptr<TMainPlanForm> window;

private:
    const QString m_folder;
};
