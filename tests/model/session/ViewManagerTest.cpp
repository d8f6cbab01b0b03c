#include "tests/model/OpenVariants.h"

#include "base/settings/IniFile.h"
#include "base/settings/SettingsFolder.h"

namespace {

struct ViewManager : OpenVariants {
    std::vector<int> openKinds() const
    {
        std::vector<int> kinds;
        for (const IView *view : manager->CurrentViewManager()->views())
            kinds.push_back(view->ViewKind());
        return kinds;
    }
    TViewManager &views() { return *manager->CurrentViewManager(); }
};

using Kinds = std::vector<int>;

// Shown by a form that finds nothing.
IView *emptyForm(TViewManager &, int, TVyrItem *) { throw EReflexCrtError(QStringLiteral("Показывать нечего")); }

} // namespace

TEST_F(ViewManager, OpensAWindowOnce)
{
    TProject &project = create("А");
    EXPECT_EQ(openKinds(), Kinds{2});
    for (int kind : {3, 8, 3})
        manager->ShowView(kind);
    EXPECT_EQ(openKinds(), (Kinds{2, 8, 3}));

    TVyrItem &first = rate(project), &second = requireRow(project, {99, Group, 10});
    const IView *window = views().ShowItemView(77, first);
    EXPECT_NE(views().ShowItemView(77, second), window);
    EXPECT_EQ(views().ShowItemView(77, first), window);
    EXPECT_EQ(openKinds(), (Kinds{2, 8, 3, 77, 77}));
    views().CloseItemViews(&first);
    EXPECT_EQ(openKinds(), (Kinds{2, 8, 3, 77}));
    manager->ShowView(600); // shows only
    manager->SetOnlyInput(true);
    EXPECT_EQ(openKinds(), (Kinds{2, 8, 3, 77}));
    EXPECT_TRUE(shell.texts.isEmpty());
}

TEST_F(ViewManager, SaysWhyNothingOpens)
{
    RegisterViewClass(16, emptyForm);
    create("А");
    manager->ShowView(0);
    manager->ShowView(33);
    manager->ShowView(16);
    EXPECT_EQ(shell.texts,
        QStringList({QStringLiteral("Данный пункт меню еще не реализован"), QStringLiteral("Показывать нечего")}));
    EXPECT_THROW(GetViewClass(33), EViewRegistrationError);
}

TEST_F(ViewManager, RemembersTheWindowsOfEachVariant)
{
    for (int kind : {3, 8, 600}) {
        if (kind == 3)
            create("А");
        manager->ShowView(kind);
    }
    views().ShowItemView(77, rate(*manager->GetCurrentProject())); // bound to a row: not reopened
    ASSERT_TRUE(manager->SaveProject(*manager->GetCurrentProject()));
    start();
    EXPECT_EQ(IniFile(ProjectsIniPath()).text(QStringLiteral("Project_1"), QStringLiteral("OpenViews_1")),
        QStringLiteral("3,8,600"));

    const struct {
        const char *name, *value;
        Kinds opened;
    } cases[] = {
        {"OpenViews_1", "3,8,600", {3, 8, 600}},
        {"OpenViews_1", "3,x,,33,8", {3, 8}}, // neither numbers nor windows that there are
        {"OpenViews_1", "x,33", {2}},
        {"Activity", "Торговля", {2}},
        {"VarType", "Fact", {2}},
    };
    for (const auto &c : cases) {
        IniFile settings(ProjectsIniPath());
        settings.set(QStringLiteral("Project_1"), QString::fromUtf8(c.name), QString::fromUtf8(c.value));
        settings.save();
        manager->OpenVariant(1);
        EXPECT_EQ(openKinds(), c.opened) << c.name << ' ' << c.value;
        start();
    }
}

TEST_F(ViewManager, PutsNoWindowBeyondAnyScreen)
{
    create("А");
    ASSERT_TRUE(manager->SaveProject(*manager->GetCurrentProject()));
    const std::pair<const char *, QRect> cases[] = {{"-5,10,300,200", QRect(-5, 10, 300, 200)},
        {"2147483647,0,2147483647,200", QRect()}, {"0,-2147483648,300,200", QRect()}, {"1,2,3", QRect()}};
    for (const auto &[stored, bounds] : cases) {
        start();
        IniFile settings(ProjectsIniPath());
        settings.set(QStringLiteral("Project_1"), QStringLiteral("Bounds_2"), QString::fromLatin1(stored));
        settings.save();
        manager->OpenVariant(1);
        EXPECT_EQ(views().LastView()->ViewBounds(), bounds) << stored;
    }
}

TEST_F(ViewManager, OffersMessagesToTheNewestWindowFirst)
{
    create("А");
    manager->ShowView(3);
    manager->ShowView(8);
    SendCommand(&views(), {.id = Vm::UpdateView});
    EXPECT_EQ(FakeView::heard, (Kinds{8, 3, 2}));

    static_cast<FakeView *>(views().FindView(3))->answer = 1;
    FakeView::heard.clear();
    EXPECT_EQ(SendCommand(&views(), {.id = Vm::UpdateView}), Arg()); // what a window answers stays among the windows
    EXPECT_EQ(FakeView::heard, (Kinds{8, 3}));
}

TEST_F(ViewManager, MessagesReachTheWindowsOfTheirVariantAlone)
{
    TProject &first = create("А"), &second = create("Б");
    const auto posted = [&](TProject &project) {
        return static_cast<FakeView *>(manager->ViewManagerOf(project)->views()[0])->posted.size();
    };
    const auto before = posted(first);
    SendCommand(manager.get(), {.id = Vm::LookUpBoundsChanged, .arg = &second});
    EXPECT_EQ(posted(first), before);
    EXPECT_EQ(posted(second), before + 1);
}

TEST_F(ViewManager, ACommandRepaintsOnce)
{
    TProject &project = create("А");
    auto &view = static_cast<FakeView &>(*views().LastView());
    view.repaints = 0;
    project.command([&] {
        project.command([&] { rate(project).SetData(1, 0, Fixed::whole(1)); });
        rate(project).SetData(2, 0, Fixed::whole(1));
        project.familyReshaped(99);
        project.familyReshaped(99);
        EXPECT_TRUE(FakeView::heard.empty());
    });
    EXPECT_EQ(view.repaints, 1);
    EXPECT_EQ(FakeView::heard, Kinds{2}); // lists its rows anew, once
}

TEST_F(ViewManager, AWindowBeingExportedStays)
{
    TProject &project = create("А");
    IView &view = *views().LastView();
    view.SetOption(ViewOption::LockedForExport, true);
    EXPECT_FALSE(views().ViewClosing(view));
    EXPECT_FALSE(manager->CloseProject(project));
    view.SetOption(ViewOption::LockedForExport, false);
    EXPECT_TRUE(manager->CloseProject(project));
    EXPECT_TRUE(FakeView::all.empty());
}
