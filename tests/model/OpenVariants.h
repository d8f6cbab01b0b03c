#pragma once

#include "NewVariants.h"

#include "model/names/Groups.h"
#include "model/names/TaxRows.h"
#include "tests/base/ScriptedShell.h"

#include "model/ModelClasses.h"
#include "model/session/ProjectManager.h"
#include "model/session/ViewKinds.h"
#include "model/variant/VariantLife.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QDir>
#include <QTemporaryDir>

// A window without a window: keeps what it was told.
class FakeView : public IView {
public:
    FakeView(TViewManager &link, int kind) : IView(link, kind) { all.push_back(this); }
    ~FakeView() override { std::erase(all, this); }
    void FormCreate() { }

    QString GetViewName() const override { return viewCaption(ViewKind()); }
    QRect ViewBounds() const override { return bounds; }
    void SetViewBounds(const QRect &b) override { bounds = b; }
    void BringToFront() override
    {
        if (ViewLink())
            ViewLink()->ViewActivated(*this);
    }
    void InvalidateView() override { ++repaints; }
    bool CommitEdit() override { return accepts; }
    void DeleteView() override { delete this; }
    void post(const VmMessage &message) override { posted.push_back(message); }
    TVyrItem *GetViewItem() const override { return item; }
    void SetViewItem(TVyrItem &row) override { item = &row; }
    bool IsEditable() const override { return ViewKind() < 100; }
    bool handle(VmMessage &message) override
    {
        heard.push_back(ViewKind());
        message.result = answer;
        return true;
    }

    QRect bounds;
    int repaints = 0, answer = 0;
    bool accepts = true;
    TVyrItem *item = nullptr;
    std::vector<VmMessage> posted;

    static inline std::vector<FakeView *> all;
    static inline std::vector<int> heard; // kinds of the windows that were asked, in order
};

// The program's variants with folders and settings of the test's own.
class OpenVariants : public testing::Test {
protected:
    static constexpr int Group = RowGroup::Rates;

    static void SetUpTestSuite()
    {
        static const bool once = [] {
            static int count = 1;
            static char name[] = "tests", *arguments[] = {name, nullptr};
            static const QCoreApplication application(count, arguments); // the settings folder has its name
            registerModelClasses();
            for (int kind : {2, 3, 8, 77, 600, 607})
                RegisterViewClass<FakeView>(kind);
            return true;
        }();
        static_cast<void>(once);
    }

    OpenVariants()
    {
        qputenv("XDG_CONFIG_HOME", QFile::encodeName(folder.filePath(QStringLiteral("settings"))));
        QDir(folder.path()).mkpath(QStringLiteral("Variants"));
        start();
        FakeView::heard.clear();
    }

    void start() // also a second time, as the next day
    {
        manager.reset();
        manager = std::make_unique<TProjectManager>(shell, path("Variants"), QStringLiteral(TEMPLATES));
        manager->LoadGlobalInfo();
        manager->askRegister = [this](TOrgInfoRec &record) { return enterprises && enterprises(record); };
    }

    QString path(const char *name) const { return folder.filePath(QString::fromUtf8(name)); }

    static ProjectCreateStruct plan(const QString &name)
    {
        return wishesFor(
            false, ProjectCreateStruct::Production, PeriodKind::Quarter, QDate(2008, 4, 1), QDate(2009, 1, 1), name);
    }

    TProject &create(const char *name, int changed = 0) // with so many unsaved values
    {
        TProject *project = manager->CreateProjectFromParams(plan(QString::fromUtf8(name)));
        EXPECT_TRUE(project);
        project->command([&] {
            for (int period = 1; period <= changed; ++period)
                rate(*project).SetData(period, 0, Fixed::whole(period));
        });
        return *project;
    }
    static TVyrItem &rate(TProject &project) { return requireRow(project, RateRow::Refinancing); }

    QTemporaryDir folder{QDir::tempPath() + QStringLiteral("/Доля 50%1 XXXXXX")}; // no text may fill in that
    ScriptedShell shell;
    std::function<bool(TOrgInfoRec &)> enterprises;
    std::unique_ptr<TProjectManager> manager;
};
