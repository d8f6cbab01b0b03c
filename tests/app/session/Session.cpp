#include "tests/app/RunningProgram.h"

#include "model/statements/FinBalanceInputFamily.h"

#include <QApplication>
#include <QMdiArea>

#include <cstdio>
#include <random>
#include <sys/resource.h>

// Works without a pause on the folder that it is given, until it is killed: makes, edits, saves, closes, opens and
// deletes variants.
// It reports each save that has ended, and each deletion before it begins. With a number of saves, the one after them
// kills it in the middle of writing.
//     session FOLDER SEED [SAVES]

using namespace Qt::StringLiterals;

namespace {

// A number in the description and in a cell: both stand in a file, or neither.
void edit(TProject &project, int number)
{
    project.command([&] { requireRow(project, {Family::Balance, 0, 1100}).SetData(1, 0, Fixed::whole(number)); });
    project.notes = QString::number(number);
}

void report(const char *what, int variant, int number)
{
    std::printf("%s %d %d\n", what, variant, number);
    std::fflush(stdout);
}

// The system ends a process that writes beyond this size.
void dieInNextSave()
{
    const rlimit noCore = {0, 0}, partOfAVariant = {20'000, 20'000};
    setrlimit(RLIMIT_CORE, &noCore);
    setrlimit(RLIMIT_FSIZE, &partOfAVariant);
}

} // namespace

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    RunningProgram program(QString::fromLocal8Bit(argv[1]));
    TProjectManager &manager = *program.manager;
    std::mt19937 random(std::uint32_t(std::atoi(argv[2])));
    report("ready", 0, 0);
    int savesLeft = argc > 3 ? std::atoi(argv[3]) : INT32_MAX;
    for (int number = std::atoi(argv[2]) * 100'000 + 1;; ++number) { // higher than in all sessions before
        const std::vector<VariantFolder::Entry> kept = manager.Variants().list();
        const int any = kept.empty() ? 0 : kept[random() % kept.size()].varNum;
        TProject *project = manager.GetCurrentProject();
        if (!project || (manager.Count() < 4 && random() % 4 == 0)) {
            project = any && random() % 2 ? manager.OpenVariant(any)
                                          : manager.CreateProjectFromParams({.EntType = ProjectCreateStruct::Production,
                                                .ActivityCode = 1,
                                                .IsFact = true,
                                                .TimeType = PeriodKind::Month,
                                                .FromTime = QDate(2012, 2, 1),
                                                .ToTime = QDate(2014, 1, 1),
                                                .PrjName = u"Вариант"_s,
                                                .EntNum = 1,
                                                .EntName = u"Завод"_s});
        }
        edit(*project, number);
        if (kept.size() > 6) {
            report("deleting", any, 0);
            manager.DeleteVariant(any); // which may be the one at hand
        }
        project = manager.GetCurrentProject();
        if (!project)
            continue;
        if (savesLeft-- <= 0 && project->varNum) {
            project->SetDataChanged(true);
            dieInNextSave();
            program.run("actSave");
        }
        switch (random() % 8) {
        case 0: manager.SaveAsNewVariant(*project, u"Копия %1"_s.arg(number)); break;
        case 1: program.run("actSaveAll"); break;
        case 2:
            project->attachedFileName = manager.Variants().fileName(any);
            program.run("actSave");
            break;
        case 3:
            project->SetDataChanged(false);
            program.run("actClose");
            continue;
        default: program.run("actSave"); break;
        }
        if (project->varNum && !project->GetDataChanged())
            report("saved", *project->varNum, project->notes.toInt());
    }
}
